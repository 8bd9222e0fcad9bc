/*
 * Connects the shared ticket logic to the boss mode. Counters live in the BossSave, limits and the
 * refill interval in the boss service's configuration, and prices and refill amounts in the level
 * table. A price is looked up for a given mission, the refill amount for the last unlocked boss.
 */
#include "modes/boss/BossModeTicketSubService.h"

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/session/NakamaManager.h"
#include "run/config/BossAndRevive.h"

namespace ombrik {

namespace {

// Passes everything on to the BossSave that is loaded now.
class BossTicketSave : public ITicketSave {
    // Hands out a reference into the save, so a change made through it still needs Save to be
    // stored.
    std::int64_t& LastTimeTicketClaimed() override { return GetData<BossSave>()->LastTimeBossWon; }
    int& TicketsBoughtToday() override { return GetData<BossSave>()->TicketsBoughtToday; }
    bool& FirstTimePlaying() override { return GetData<BossSave>()->FirstTimePlaying; }
    void Save() override { GetData<BossSave>()->Save(); }
};

}  // namespace

ItemNames BossModeTicketSubService::CurrencyName() const { return ItemNames::BossModeTicket; }
ITicketSave& BossModeTicketSubService::TicketSave() const {
    // One shared object is enough, because it holds no data and asks for the BossSave on each
    // access.
    static BossTicketSave save;
    return save;
}

const ITicketConfig& BossModeTicketSubService::TicketConfig() const { return _bosses.Config(); }

const ITicketShopConfig& BossModeTicketSubService::TicketShopConfig() const {
    return *GetRemoteConfiguration<BossTicketShopConfig>();
}

int BossModeTicketSubService::GetBossLevelCost(const BossMissionSO& mission) const {
    return _bosses.ProgressionSubService().GetBossLevel(mission).TicketCost;
}

int BossModeTicketSubService::GetBossTicketToRestore() const {
    const auto& progression = _bosses.ProgressionSubService();
    return progression
        .GetBossLevel(*_bosses.GetBossMissions().at(progression.GetLastUnlockedBossLevelIndex()))
        .TicketRestore;
}

}  // namespace ombrik
