/*
 * Turns finished runs and granted rewards into chests in the lobby's slots, and clears these slots
 * when a timer runs out. The save holds the lasting state, while _chests mirrors its slots with
 * ready chest objects, so LoadSave or LoadSlots has to run before a chest is put into a slot. A
 * run's progress goes through EarnChestProgress into the save, and ClaimChestProgress later turns
 * a full bar into a chest. Granted chests that find no free slot are opened at once.
 */
#include "progression/chests/DailyChestService.h"

#include <algorithm>

#include "commerce/offers/IOfferService.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/popups/PopupSystem.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

DESCRIBE(DailyChestSO, Chests, UpgradeCurrency)
DESCRIBE(DailyChestService, _itemService, _timerManager, _featureUnlockerService, _remoteConfigService,
         _notificationService, _nakamaManager)

DailyChestService::DailyChestService() : _settings(Assets::Load<DailyChestSO>("items/DailyChests")) {}

namespace {

// A random index from a table of probabilities that add up to 1. If they are less, the result may be the table's length.
int Draw(const std::vector<float>& rates, float minimum = 0) {
    float draw = Random::Shared().Float(minimum, 1);
    int index = 0;
    // Each rate that the draw exceeds is taken off it. With rates 0.7, 0.2 and 0.1, a draw of 0.85
    // passes the first, leaves 0.15 and stops at index 1.
    for (const float rate : rates) {
        if (draw <= rate) break;
        draw -= rate;
        ++index;
    }
    return index;
}

// An empty remote table, or one that throws a FormatError, falls back to the packaged one, so a
// malformed value doesn't stop the start.
std::map<ItemNames, ChestDrop> ReadDrops(const std::string& remote) {
    if (remote.empty()) return CSVChestProvider::Load();
    try {
        return CSVChestProvider::ParseCSV(remote);
    } catch (const FormatError& error) {
        Log::Warning(std::string("DailyChestConfig: ChestDropCSV: ") + error.what() +
                     "; the packaged table holds.");
        return CSVChestProvider::Load();
    }
}

}  // namespace

// Its life

Task<> DailyChestService::InitializeAsync() {
    IOfferService::OpenChests = [this](const std::vector<RewardAmountPair>& chests,
                                       TransactionLocation location) {
        int order = 0;
        for (const RewardAmountPair& chest : chests)
            OpenAtOnce(chest.Reward.As<ChestSO>(), ToInt(chest.Amount), location, order++);
    };
    const auto& config = Config();
    // Has to come before Refresh, which builds chests from these drops. A chest without an entry
    // here would come out empty.
    _serializedDrops = ReadDrops(config.ChestDropCSV);
    GetWallet()->SetUse(ItemNames::BossGem, [this] { return IsUiEnabled(); });
    _settings->UpgradeCurrency->Multiplayable = config.RewardGemRvDouble;
    for (const auto& chest : _settings->Chests) chest->Multiplayable = config.RewardChestRvDouble;
    Refresh();
    return Service::InitializeAsync();
}

Task<> DailyChestService::OnBeforeSceneLoadAsync(std::string sceneName) {
    // An empty list makes LoadSlots read the save again when it is next called. Until the slots
    // are loaded, ChestAt finds nothing.
    _chests.clear();
    _progressBeforeRun.reset();
    _lastProgressResult = {};  // runs of bosses fill no chest, but have the same end screen
    _forcedGemAmount = 0;
    _forcedUpgradeRate = -1;
    return Task<>::Completed();
}

void DailyChestService::Refresh() {
    if (IsFeatureEnabled()) LoadSave();
}

void DailyChestService::LoadSlots() {
    if (_chests.empty() || _chests.size() != Slots().size()) LoadSave();
}

DailyChestSave& DailyChestService::Save() const { return *_nakamaManager->GetData<DailyChestSave>(); }

void DailyChestService::LoadSave() {
    // Settles the number of slots first, since _chests has to match them index by index. The save
    // keeps just a chest's id and level, from which its object is built anew.
    InitializeSave();
    _chests.resize(Slots().size());
    for (int slot = 0; slot < std::ssize(Slots()); ++slot) {
        const SlotSave& state = Slots()[slot];
        _chests[slot] = ItemNamesHelper::IsDailyChest(state.ChestItemId)
                            ? NewChest(_itemService->Get<ChestSO>(state.ChestItemId), state.ChestLevel)
                            : nullptr;
    }
    StartResetTimer();
    // The first timer may run on a wrong clock. Once the time is known, the check starts it again
    // or clears the slots, provided the service and the save are still there.
    Realtime::WhenKnown([self = Ref(this)] {
        if (self && GetData<DailyChestSave>()) self->CheckReset();
    });
}

TimeSpan DailyChestService::Period() const {
    // At least an hour, because OnReset divides by this period and a zero would break it.
    return TimeSpan::FromHours(std::max(1, Config().SlotsRefreshTimerHours));
}

// Only called when the network has had the chance to correct the clock. If that was far ahead once, the reset
// is moved back, so that the slots aren't blocked for years.
void DailyChestService::CheckReset() {
    // With a period of 24 hours, a reset stored 10 days ahead moves to 24 hours from now.
    const DateTime latest = Realtime::UtcNow() + Period();
    if (Timer::FromBinary(Save().NextReset) > latest) {
        Save().NextReset = Timer::ToBinary(latest);
        Save().Save();
    }
    if (Timer::FromBinary(Save().NextReset) <= Realtime::UtcNow()) return OnReset();
    StartResetTimer();
}

void DailyChestService::StartResetTimer() {
    // The old timer goes first, as LoadSave comes here again and again, and two timers would both
    // call CheckReset.
    if (_resetTimer) _timerManager->RemoveTimer(*_resetTimer);
    _resetTimer = _timerManager->New(Timer::FromBinary(Save().NextReset) - Realtime::UtcNow());
    _resetTimer->OnComplete.Add([this](Timer&) { CheckReset(); });
}

// Availability

const DailyChestConfig& DailyChestService::Config() const {
    return *_remoteConfigService->GetRemoteConfiguration<DailyChestConfig>();
}

bool DailyChestService::IsUnlocked() const { return _featureUnlockerService->IsUnlocked(FEATURE_LOCK_ID); }

namespace {

using ChapterAndLevel = std::pair<int, int>;  // both from 1
// Levels are stored from 0, hence the added 1. Pairs compare by chapter first, so chapter 2 level
// 1 counts as later than chapter 1 level 9.
ChapterAndLevel PresentLevel() {
    const auto params = GetData<GameParams>();
    return {params->Chapter(), GetData<GameVariables>()->Level + 1};
}
ChapterAndLevel FollowingLevel() { return {PresentLevel().first, PresentLevel().second + 1}; }
ChapterAndLevel UnlockOf(const DailyChestConfig& config) {
    return {config.UnlockChapter, config.UnlockLevel};
}

}  // namespace

bool DailyChestService::IsFeatureEnabled() const {
    const auto& config = Config();
    // A player who has the unlock keeps the feature even if the configuration later asks for a
    // higher level, but Enable switches it off for him too.
    return config.Enable && (IsUnlocked() || PresentLevel() >= UnlockOf(config));
}

bool DailyChestService::IsFeatureEnabledNextLevel() const {
    const auto& config = Config();
    return config.Enable && (IsUnlocked() || FollowingLevel() >= UnlockOf(config));
}

bool DailyChestService::IsFeatureEnableAndIsUnlockLevel() const {
    const auto& config = Config();
    return config.Enable && PresentLevel() == UnlockOf(config);
}

// The way to the next chest

bool DailyChestService::HasCheckpoints() const { return !Config().ChestCheckpointWaves.empty(); }

float DailyChestService::ChestProgressPercent() const { return Save().ChestProgressPercent; }

void DailyChestService::EarnChestProgress(int wavesCompleted, bool isWon) {
    // Cleared first, so that the early returns below report no progress.
    _lastProgressResult = {};
    const float before = ChestProgressPercent();
    // Stays at the value of the run's first end. If a run starts at 20 and a defeat grants 30, the
    // bar shows 50. If it is revived and then grants 60, the result is 20 + 60 = 80, of which 30
    // count as new.
    if (!_progressBeforeRun) _progressBeforeRun = before;
    // The level that unlocks the feature is still to be won here, so neither a defeat on it nor
    // the victory before it fills the bar.
    if (IsFeatureEnableAndIsUnlockLevel()) return;
    if (isWon && IsFeatureEnabled() && !IsUnlocked() && GetFirstChest() < 0)
        return AwardFTUEChest(TransactionLocation::LevelWinningRewards);
    if (!IsFeatureEnabledNextLevel() || !HasAvailableSlot() || before >= 100) return;
    const auto& config = Config();
    // Without checkpoints a victory fills the bar. Otherwise the last matching checkpoint in the
    // list sets the grant, and they don't add up: with waves 5 and 10 and rewards 30 and 60, 7
    // waves give 30 and 10 waves give 60.
    float grant = isWon && !HasCheckpoints() ? 100 : 0;
    const auto count = std::min(config.ChestCheckpointWaves.size(), config.ChestCheckpointRewards.size());
    for (std::size_t i = 0; i < count; ++i) {
        if (config.ChestCheckpointWaves[i] <= wavesCompleted) grant = config.ChestCheckpointRewards[i];
    }
    if (grant <= 0) return;
    const float now = std::min(*_progressBeforeRun + grant, 100.0f);
    Save().ChestProgressPercent = now;
    Save().Save();
    _lastProgressResult = {before, now - before, now, now >= 100};
}

void DailyChestService::ClaimChestProgress() {
    LoadSlots();
    const int slot = GetEmptySlot();
    if (ChestProgressPercent() < 100 || slot < 0) return;
    const auto settings = _forcedChest ? _itemService->Get<ChestSO>(*_forcedChest) : RollChestRarity();
    // A forced chest replaces one roll and is used up here.
    _forcedChest.reset();
    // PutChest saves this change together with the chest.
    Save().ChestProgressPercent = 0;
    PutChest(slot, settings);
    EconomyReports::ItemTransaction(*settings, 1, TransactionLocation::ChestProgression);
}

Ref<ChestSO> DailyChestService::RollChestRarity() const {
    const int rarity = Draw(Config().ChestsDropRateByRarity);
    // If the rates add up to less than 1, an index past the end becomes the last kind.
    return _settings->Chests[std::min(rarity, ToInt(_settings->Chests.size()) - 1)];
}

// Chests from elsewhere

DailyChestService::OpenedChest DailyChestService::ClaimChest(ItemNames id, TransactionLocation location) {
    const auto chest = NewChest(_itemService->Get<ChestSO>(id), PlayerLevel());
    OpenedChest opened{chest, _itemService->Reward().Claim(chest->Content(), 1, location)};
    NotifyChestOpen(id);
    return opened;
}

void DailyChestService::OpenAtOnce(const Ref<ChestSO>& chest, int amount, TransactionLocation location,
                                   int order) {
    std::vector<RewardData> rewards;
    // The rewards are granted in this loop, and the popup just shows them. Without a popup system
    // the player still gets them.
    for (int i = 0; i < amount; ++i) {
        for (const RewardData& reward : ClaimChest(chest->Id, location).Rewards) {
            if (const auto flight = FlyingCurrencyService::Instance())
                flight->PrepareBurst(reward.Item->Id());
            rewards.push_back(reward);
        }
    }
    // When the store delivers a purchase during the start, there is no screen to show it on.
    if (PopupSystem::Current())
        MultiChestOpenAnimationPopup::PresentInLobby(chest, std::move(rewards), order).Forget();
}

void DailyChestService::AwardFTUEChest(TransactionLocation location) {
    LoadSlots();  // this victory has just unlocked the feature
    const int slot = GetEmptySlot();
    if (slot < 0) return;
    const auto settings = _itemService->Get<ChestSO>(_forcedChest.value_or(ItemNames::ChestWood));
    PutChest(slot, settings);
    EconomyReports::ItemTransaction(*settings, 1, location);
}

void DailyChestService::Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                              const RegisterRewardData& onGranted) {
    LoadSlots();
    const auto chest = definition.As<ChestSO>();
    int left = ToInt(amount);
    // PutChest fills the slot that GetEmptySlot has found, so each round finds another. With 3
    // chests and 1 free slot, 1 is stored and 2 are opened at once.
    for (; left > 0 && GetEmptySlot() >= 0; --left) {
        const int slot = GetEmptySlot();
        PutChest(slot, chest);
        onGranted({_chests[slot], 1, options});
    }
    if (left <= 0) return;
    const auto received = NewChest(chest, PlayerLevel());
    onGranted({received, static_cast<double>(left), options});
    EconomyReports::ItemTransaction(*received, -left, TransactionLocation::DailyChestOpen);
    OpenAtOnce(chest, left, TransactionLocation::DailyChestOpen);
}

// What runs bring

std::vector<std::shared_ptr<ItemDrop>> DailyChestService::GetLevelDropInfos() const {
    std::vector<std::shared_ptr<ItemDrop>> drops;
    if (!IsFeatureEnabled()) return drops;
    const auto add = [&](const Ref<ItemSO>& item) {
        const auto drop = std::make_shared<SimpleDrop>();
        drop->Item = item;
        drop->Amount = 1;
        drops.push_back(drop);
    };
    if (IsFeatureEnableAndIsUnlockLevel() && HasAvailableSlot()) add(_settings->Chests.at(0));
    const auto progress = GameProgressManager::Instance();
    if (progress && progress->HasEliteFight()) add(_settings->UpgradeCurrency);
    return drops;
}

RewardAmountPair DailyChestService::GetUpgradeChestCurrencyReward(int settled) const {
    RewardAmountPair gems{_settings->UpgradeCurrency, 0, {}};
    if (!IsFeatureEnabled()) return gems;
    const auto& rates = Config().DroprateMinibossgem;
    // The minimum above 0 keeps a first rate of 0 from being drawn. Index 0 means 1 gem: with
    // rates 0.6, 0.3 and 0.1, a draw of 0.8 leaves 0.2, stops at index 1 and gives 2 gems. An
    // empty table gives 0.
    const int drawn = std::min(Draw(rates, 0.0000001f) + 1, static_cast<int>(rates.size()));
    // What an interrupted run has kept comes first, then the override, then the draw.
    if (settled < 1) settled = OverrideGemDrops();
    gems.Amount = settled >= 1 ? settled : drawn;
    return gems;
}

void DailyChestService::OnLevelLost() {
    if (!IsFeatureEnabled()) return;
    std::vector<ItemNames> lost{_settings->UpgradeCurrency->Id};
    for (const auto& chest : _settings->Chests) lost.push_back(chest->Id);
    _itemService->Reward().ClearPendingRewards(lost);
}

// Lessons

void DailyChestService::SetOverrideChestAndGemDrops(ItemNames chest, int gemAmount) {
    // The chest stays forced until ClaimChestProgress takes it, even across scenes, while the
    // number of gems lasts until the next scene load.
    _forcedChest = chest;
    _forcedGemAmount = gemAmount;
}

Ref<DailyChestService> GetDailyChestService() { return BaseGameContext::Get<DailyChestService>(); }

}  // namespace ombrik
