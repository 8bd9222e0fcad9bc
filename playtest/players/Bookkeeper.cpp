#include "playtest/players/Bookkeeper.h"

#include <fmt/format.h>

#include <atomic>
#include <thread>

#include "collection/summon/SummonManager.h"
#include "items/rewards/TransactionLocation.h"
#include "persistence/DataManager.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Type.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "trials/Possessions.h"

namespace ombrik {

namespace {

std::atomic<bool> isDying = false;
Bookkeeper* current = nullptr;  // a process has only one

// Tickets that were added by this start. The ledger mustn't expect them in what the last game has left.
std::string WithoutNewTickets() {
    std::string text;
    for (const AnalyticsRecord& record : dynamic_cast<LocalGrindleBackend&>(Grindle::Backend()).Records()) {
        if (record.Kind != "item_transaction") continue;
        const auto place = EnumFromName<TransactionLocation>(record.Properties.Find("placement")->AsString());
        if (place == TransactionLocation::BossModeRestoreTickets ||
            place == TransactionLocation::TowerModeRestoreTickets)
            text += fmt::format("{}={} ", record.Name, -record.Properties.Find("nbUnits")->AsDouble());
    }
    return text;
}

}  // namespace

Bookkeeper::Bookkeeper(const LifeReport& report, Random& random) : _report(report), _random(random) {
    for (const auto& purchase : Grindle::Backend().UnfinishedPurchases())
        _purchases.insert(purchase.TransactionID);
    current = this;
    ListenToSaves();
    _owned = PossessionsNow();
    Tell("loaded", _owned + WithoutNewTickets());
    Tell("owns", _owned);
}

void Bookkeeper::Tell(const char* word, const std::string& owned) {
    _report.Write("time", ClocksNow());
    _report.Write(word, owned);
}

void Bookkeeper::Watch() {
    if (!CanTell()) return;
    ListenToSaves();
    TellPurchases();
    const int saves = _saves + LocalValues::Changes();
    const int chests = GetSaveGameService()->ResumeRunSave.Chests;
    if (std::exchange(_seenSaves, saves) != saves || std::exchange(_seenChests, chests) != chests) {
        std::string now = PossessionsNow();
        if (now != _owned) Tell("owns", _owned = std::move(now));
    }
    if (isDying) Die();
    if (_random.Below(600) == 0 && NakamaManager::Instance()->SavePendingDataNow()) _report.Write("saved");
}

void Bookkeeper::ForgetWaits() {
    if (current) current->_report.Write("time", ClocksNow(TimeSpan::FromDays(2)));
}

void Bookkeeper::KillSoon() { isDying = true; }

// Reports what the player owns now, if the main thread writes. What other threads write was owned at the end of an
// earlier frame, which is reported already, or is owned at the end of this frame, which ends the game.
void Bookkeeper::KillAtAWrite() {
    isDying = true;
    if (!MainThread::IsCurrent())
        std::this_thread::sleep_for(std::chrono::seconds(2));
    else if (current && CanTell())
        current->Tell("owns", PossessionsNow());
    Die();
}

// While a scene or the account is being loaded, the services can't tell what the player owns.
bool Bookkeeper::CanTell() { return !NakamaManager::ReloadingGame() && SummonManager::Instance(); }

void Bookkeeper::ListenToSaves() {
    const auto& records = NakamaManager::Instance()->Data();
    if (records == _listeningTo) return;
    _listeningTo = records;
    for (const std::string& key : records->Keys()) {
        const auto record = records->GetData(*Type::Find(key));
        record->OnSave = [this, save = record->OnSave](ServerBaseData& saved) {
            ++_saves;
            save(saved);
        };
    }
}

void Bookkeeper::TellPurchases() {
    for (const auto& purchase : Grindle::Backend().UnfinishedPurchases()) {
        if (!_purchases.insert(purchase.TransactionID).second) continue;
        _report.Write("pays", GoodsOf(purchase.ProductId));
        _report.Write("charged");
    }
}

}  // namespace ombrik
