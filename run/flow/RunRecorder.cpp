/*
 * Keeps the saved record in step with the run, so that the run can go on after the app was closed.
 * Announce writes a first record with the tickets and a receipt, and Begin takes both over. Update
 * then records changes between fights and in the open shop. BeginFight writes the start of the
 * fight and holds the record there until the fight is won or the shop state returns, while End
 * discards it. Two flags steer this: _isHeld freezes the record for a while, and _isOver stops the
 * recording.
 */
#include "run/flow/RunRecorder.h"

#include <algorithm>

#include "actions/perks/PerkService.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearDeadzone.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/GearBoostController.h"
#include "board/pieces/PurchaseableGemGearController.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/local/SavedTogether.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/JsonWriter.h"
#include "platform/data/Random.h"
#include "platform/scene/Scene.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "progression/chests/DailyChestService.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/IWave.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/PlayerLoadoutService.h"

namespace ombrik {

namespace {

// Weak, so it doesn't keep a finished run's recorder alive; Current gives null before Begin and
// after the recorder is gone.
std::weak_ptr<RunRecorder> current;

// What tells the run from others.
ResumeRunSave Identify(GameplayMode mode, const std::string& mission, int progressionLevel, int fights) {
    ResumeRunSave run;
    run.HasPendingMatch = true;
    run.GameVersion = build::Version();
    run.Account = NakamaManager::Instance()->UserId();
    run.GameplayMode = static_cast<int>(mode);
    run.BossMissionLevelID = mission;
    run.ProgressionLevel = progressionLevel;
    run.TotalWaves = fights;
    return run;
}

// Where the wallet keeps the receipt of the latest run of this device that has cost tickets.
std::string ReceiptKey() { return "run:" + NakamaManager::Instance()->TeskerID(); }

// Every mode but the tower falls under the boss ticket, even one that costs none. GiveBack
// therefore looks at the number of tickets before it uses the pair.
std::pair<ItemNames, TransactionLocation> TicketOf(const ResumeRunSave& run) {
    return run.GameplayMode == static_cast<int>(GameplayMode::Tower)
               ? std::pair(ItemNames::TowerModeTicket, TransactionLocation::TowerMode)
               : std::pair(ItemNames::BossModeTicket, TransactionLocation::BossMode);
}

// Replaces the whole record and writes the save at once. Forget passes an empty record to clear
// it.
void Save(ResumeRunSave run) {
    const auto save = GetSaveGameService();
    save->ResumeRunSave = std::move(run);
    save->SaveLocalData();
}

}  // namespace

std::shared_ptr<RunRecorder> RunRecorder::Current() { return current.lock(); }

// The same new receipt goes into the wallet and into the record, and IsPaid compares the two
// later. The record has no board yet, so a run that ends here can't be continued, but its tickets
// can be given back.
void RunRecorder::Announce(GameplayMode mode, const std::string& mission, int progressionLevel, int fights,
                           int tickets) {
    ResumeRunSave run = Identify(mode, mission, progressionLevel, fights);
    run.Tickets = tickets;
    run.Receipt = Device::NewUuid();
    const auto wallet = GetData<CurrencySave>();
    wallet->SetCurrencyRewardEvent(ReceiptKey(), run.Receipt);
    wallet->Save();
    Save(std::move(run));
}

void RunRecorder::Forget() {
    if (GetSaveGameService()->ResumeRunSave.HasPendingMatch) Save({});
}

// Returns how many tickets were given back, 0 if the receipt doesn't match. The record is
// forgotten before the wallet is filled, so a second call finds no run to pay for.
int RunRecorder::GiveBack() {
    // A copy, because Forget replaces the record while its tickets and mode are still needed.
    const ResumeRunSave run = GetSaveGameService()->ResumeRunSave;
    const int tickets = IsPaid(run) ? run.Tickets : 0;
    Forget();
    const auto [ticket, location] = TicketOf(run);
    if (tickets > 0) GetWallet()->Add(ticket, tickets, location);
    return tickets;
}

// Undoes GiveBack. The record returns with its old receipt, which GiveBack has left in the wallet,
// so the run counts as paid again.
void RunRecorder::TakeAgain(const ResumeRunSave& run) {
    const auto [ticket, location] = TicketOf(run);
    GetWallet()->Consume(ticket, run.Tickets, location);
    Save(run);
}

// The wallet holds one receipt for each device. If a run with receipt A is followed by one with
// receipt B, a record with A no longer counts as paid. A run without tickets needs no receipt.
bool RunRecorder::IsPaid(const ResumeRunSave& run) {
    return run.Tickets == 0 || GetData<CurrencySave>()->GetCurrencyRewardEvent(ReceiptKey()) == run.Receipt;
}

RunRecorder::RunRecorder(std::shared_ptr<IMode> mode, Ref<PurchaseShopController> shop,
                         Ref<PurchaseShopController> premiumShop)
    : _mode(std::move(mode)), _shop(std::move(shop)), _premiumShop(std::move(premiumShop)) {
    // Either shop can lead into a fight, so both are heard.
    _fightBegins = _shop->FightBegins.Add([this] { BeginFight(); });
    _premiumFightBegins = _premiumShop->FightBegins.Add([this] { BeginFight(); });
    _fightEnds = GetNotificationService()->Subscribe(
        NotificationGameplay::WaveFinished, [this](NotificationEventData data) {
            // A lost fight doesn't lift the hold: the record stays at the start of that fight
            // until the shop state comes.
            if (data.GetValue<CompletionStatus>("status") == CompletionStatus::SUCCESS) _isHeld = false;
        });
    _state = GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) {
        if (state == GameState::Store) _isHeld = false;
    });
    // There is one slot for all recorders, and the destructor empties it. So the old recorder must
    // be gone before a new one is made, or the new one loses its hook.
    SavedTogether::Renew = [this] { Record(); };
}

RunRecorder::~RunRecorder() { SavedTogether::Renew = nullptr; }

// The recorder must already belong to a shared_ptr, or Current would stay null. Tickets and
// receipt are read here because Capture builds each record anew and would otherwise drop them.
void RunRecorder::Begin(const ResumeRunSave* before) {
    current = weak_from_this();
    _tickets = GetSaveGameService()->ResumeRunSave.Tickets;  // written there when they were paid
    _receipt = GetSaveGameService()->ResumeRunSave.Receipt;
    if (!before) return;
    // Nothing is recorded until the shop state comes, so a half restored run can't replace the
    // full record.
    _isHeld = true;
    _chests = before->Chests;
    _hasPaid = before->HasPaid;
    _arePerksPaid = before->ArePerksPaid;
    _seed = before->Seed;
    // If the run stopped during fight 4, that fight is the repeated one, and BeginFight keeps the
    // saved seed for it. Fight 5 draws a new one.
    _repeatedFight = before->IsFighting ? before->FightIndex : before->RepeatedFight;
}

// Several times a second is often enough: nothing that lasts less than that can be lost or won by closing the game.
void RunRecorder::Update() {
    constexpr int framesBetween = 15;
    // At 60 frames a second this makes four attempts a second; Record itself leaves out those that
    // bring nothing new.
    if (Clock::FrameCount() % framesBetween == 0) Record();
}

// Writes without asking CanRecord, and lets the recording go on even after End.
void RunRecorder::RecordNow() {
    _isOver = _isHeld = false;
    Save(Capture());
}

void RunRecorder::End() {
    _isOver = true;
    // The save is about to be emptied, so the old text must not make a later record look already
    // written.
    _written.clear();
    Forget();
}

bool RunRecorder::CanRecord() const {
    if (_isOver || _isHeld || NakamaManager::ReloadingGame()) return false;
    const GameState state = GameStateManager::Instance()->CurrentGameState();
    // In combat, or while the shop is still opening, there is no state to which the run could
    // return, so nothing is written.
    if (state != GameState::Transition && !PurchaseShopController::IsStoreFullyOpen()) return false;
    // While a video runs its gear may lie on the board or beside it already, but isn't the player's yet.
    const auto isOnVideo = [](const auto& gear) {
        return bool(gear->PurchaseModule().RewardedADButtonForPurchase);
    };
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    return std::ranges::none_of(GearGridController::Instance()->GetAllGearsOnBoard(), isOnVideo) &&
           (!aside || std::ranges::none_of(aside->Gears(), isOnVideo));
}

// The record is compared as text with the last one written here, so an unchanged run costs no
// write. While recording isn't allowed, gem cages are still looked after.
void RunRecorder::Record() {
    if (!CanRecord()) return KeepCagesOpen();
    ResumeRunSave run = Capture();
    std::string text = JsonWriter().Write(run).ToText();
    if (text == _written) return;
    _written = std::move(text);
    Save(std::move(run));
}

// If the fight begins anew, the board goes back to its start, but gems paid for a cage don't: so that cage stays open.
void RunRecorder::KeepCagesOpen() const {
    // A reference, so the change goes straight into the record of the fight's start, which
    // otherwise stays as it is.
    auto& kept = GetSaveGameService()->ResumeRunSave.GridGears;
    const auto board = GearGridController::Instance();
    if (_isOver || !kept || !board || NakamaManager::ReloadingGame()) return;
    const auto isOpen = [&](const SerializedGridGear& gear) {
        const auto peg = board->TryGetPegFromIndex({gear.PegX, gear.PegY});
        const auto cage =
            peg ? peg->Owner()->GetComponentInChildren<PurchaseableGemGearController>() : nullptr;
        return cage && cage->HasPurchased();
    };
    for (SerializedGridGear& gear : *kept) {
        // With the mark cleared, the next pass skips this gear, so an opened cage is saved once
        // and not at every attempt.
        if (!gear.IsGemGear || !isOpen(gear)) continue;
        gear.IsGemGear = false;
        GetSaveGameService()->SaveLocalData();
    }
}

// While the record is held, Record won't write the opened chest, so it is also taken off the saved
// record directly. Otherwise the next Capture carries the new count.
void RunRecorder::OpenChest() {
    _chests = std::max(0, _chests - 1);
    _hasPaid = true;
    ResumeRunSave& kept = GetSaveGameService()->ResumeRunSave;
    if (_isOver || !_isHeld || !kept.HasPendingMatch) return;
    kept.Chests = std::max(0, kept.Chests - 1);
    kept.HasPaid = true;
    GetSaveGameService()->SaveLocalData();
}

// Needs a mode with perks. It writes into the kept record even during a hold, so that perks
// already paid for aren't lost. The mark is set in that record alone; Capture takes it from
// _arePerksPaid.
void RunRecorder::KeepPaidPerks() const {
    ResumeRunSave& kept = GetSaveGameService()->ResumeRunSave;
    if (_isOver || !kept.HasPendingMatch) return;
    kept.Perks = _mode->TryGetModuleOfType<IPerkModeModule>()->PerkService().State();
    kept.ArePerksPaid = true;
    GetSaveGameService()->SaveLocalData();
}

// Builds a whole record from the present state. BeginFight adds what applies to a fight alone.
ResumeRunSave RunRecorder::Capture() const {
    const auto progress = GameProgressManager::Instance();
    const auto stats = GameWorldStatsManager::Instance();
    ResumeRunSave run =
        Identify(_mode->Kind(), _mode->GetMission(), _mode->GetProgressionLevel(), progress->FightCount());
    run.Tickets = _tickets;
    run.Receipt = _receipt;
    run.FightIndex = progress->WonFights();
    run.CurrentHealth = stats->CurrentHealth();
    run.MaxHealth = stats->MaxHealth();
    run.Coins = stats->Coins();
    for (const auto& fight : progress->AllFights()) {
        // There is one entry for each fight, even without a structure, because RestoreFights
        // matches them by index.
        run.Structures.push_back(fight->HasStructure() ? fight->Structure->Path() : "");
        run.StructureHealth.push_back(fight->StructureHealthMultiplier());
    }
    run.RepeatedFight = _repeatedFight;
    // The seed is kept while the repeated fight is still ahead. With fight 4 repeated and 4 fights
    // won it is written; after the fifth win it is left out.
    if (_repeatedFight == run.FightIndex) run.Seed = _seed;
    run.Defeats = progress->FailCount();
    run.HeartsLost = stats->DamageLastTurn();
    run.SiegeTower = GetSiegeTowerService()->Remember();
    run.Chests = _chests;
    run.HasPaid = _hasPaid;
    run.ChestGems = GetDailyChestService()->OverrideGemDrops();
    run.ChestProgressBefore = GetDailyChestService()->ProgressBeforeRun();
    run.Counters = GetGameplayAnalyticsService()->Counters;
    if (const auto perks = _mode->TryGetModuleOfType<IPerkModeModule>())
        run.Perks = perks->PerkService().State();
    run.ArePerksPaid = _arePerksPaid;
    CaptureBoard(run);
    CaptureShop(run);
    return run;
}

void RunRecorder::CaptureBoard(ResumeRunSave& run) const {
    const auto board = GearGridController::Instance();
    // The grid must exist before its pegs and gears are read.
    board->Initialize();
    run.CustomGridIndex = board->GetCurrentGridIndex();
    run.Pegs = BoardText::WritePegs(*board);
    run.GridGears = board->GetSerializedGridState();
    run.Wear = board->GetWear();
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    const auto gearsAside = aside ? aside->Gears() : std::vector<Ref<GearController>>();
    // Help is stored as a mark on the helped gear, and RestoreBoard makes the link again from it.
    const auto isHelpedFromAside = [&](const GearController& gear) {
        return std::ranges::any_of(gearsAside, [&](const auto& other) {
            const auto helper = other.template As<GearBoostController>();
            return helper && helper->Helps(gear);
        });
    };
    for (const auto& gear : gearsAside) {
        run.PutAside.push_back(GearGridController::Serialize(*gear));
        run.PutAside.back().IsHelped = isHelpedFromAside(*gear);
    }
    // The entries carry no instance number, so they are matched by order. GetSerializedGridState
    // and ForEachGear must visit the same gears in the same sequence, or the marks land on the
    // wrong ones.
    auto entry = run.GridGears->begin();
    board->ForEachGear([&](const GearController& gear) {
        entry->IsAuthored = GetGameplayAnalyticsService()->IsStaticGear(gear.InstanceId());
        entry++->IsHelped = isHelpedFromAside(gear);
    });
}

void RunRecorder::CaptureShop(ResumeRunSave& run) const {
    ShopMemory& memory = run.Shop;
    memory.FreeRerolls = _shop->FreeRerolls();
    memory.PremiumFreeRerolls = _premiumShop->FreeRerolls();
    memory.LastOfferOfAll = _mode->GetAllGearsRVConfig().LastFightShown();
    memory.LastOfferOfTheBest = _mode->GetBestGeasRVConfig().LastFightShown();
    memory.Pity = _mode->GetAllGearsRVConfig().GetAccumulatedPity();
    GetPlayerLoadoutService()->Remember(memory);
    // Without an open shop ShopOfferings stays unset, and by that RestoreState knows that it must
    // restore the wear itself.
    if (!PurchaseShopController::IsStoreFullyOpen()) return;
    const auto shop = PurchaseShopController::OpenShop();
    memory.RerollPrice = shop->RerollPrice();
    memory.OffersAll = shop->OffersAll();
    memory.PaidSlot = shop->PaidSlot();
    run.ShopOfferings = shop->GetSerializedOfferings();
}

// A fight that is begun again after an interruption meets the same enemies.
void RunRecorder::BeginFight() {
    if (_isOver) return;
    constexpr int seeds = 1'000'000'000;
    // A fight that is met for the first time draws a new seed from 0 to 999,999,999, while the one
    // interrupted before keeps its own.
    if (_repeatedFight != GameProgressManager::Instance()->FightIndex())
        _seed = Random::Shared().Below(seeds);
    // Seeded even if the seed was just drawn, so that the first attempt and a repeated one start
    // from the same state of the generator.
    Random::Shared().Seed(static_cast<std::uint64_t>(_seed));
    ResumeRunSave run = Capture();
    const auto params = GetData<GameParams>();
    params->RunningLevelClock = GameStateManager::Instance()->TimeSpentInMission();
    params->Save();
    run.IsFighting = true;
    // Set here because Capture gives the seed only for a repeated fight.
    run.Seed = _seed;
    // From now on the record stays at the start of the fight, so closing the app during it leads
    // back to this point.
    _isHeld = true;
    Save(std::move(run));
}

}  // namespace ombrik
