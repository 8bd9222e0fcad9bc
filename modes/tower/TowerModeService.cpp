/*
 * Opens and closes the tower with the server's event, and works out its floors, rewards and
 * progress. InitializeAsync listens for changes of the event, its local end and a change of
 * player, and these lead to Activate, Deactivate or a fresh LoadSave. Activate loads the
 * configuration, then the save, and only then opens the tower and starts its tickets. Deactivate
 * keeps the configuration and the save, which the questions about floors and rewards are answered
 * from.
 */
#include "modes/tower/TowerModeService.h"

#include <algorithm>
#include <utility>

#include "common/names/ItemNames.h"
#include "common/utility/PackagedDocument.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/rewards/UsefulReward.h"
#include "liveops/FeatureInstancesManager.h"
#include "modes/tower/FactionPanel.h"
#include "modes/tower/TowerEnvironment.h"
#include "modes/tower/TowerModeInstance.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "progression/battlepass/BattlePassProgress.h"
#include "progression/battlepass/BattlePassService.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/TroopSetSO.h"
#include "run/hud/ATimerView.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(TowerModeSettings, TroopSets, ChapterSettings, FloorPrefabs, CheckpointPrefab, WaveTimerViewPrefab,
         FactionPanelPrefab, PerksEnabled, PerksEnabledOnlyOnCheckpoint, PerksSet, PerksSets)
DESCRIBE(TowerModeService, _remoteConfigService, _nakamaManager, _gearService, _battlePassService,
         _currencyService, _timerManager)

// The progress in the tower's battle pass: the number of won checkpoints.
class TowerCheckpointProgressProvider : public IBattlePassProgressProvider {
public:
    explicit TowerCheckpointProgressProvider(Ref<TowerModeService> towerModeService)
        : _towerModeService(std::move(towerModeService)),
          _progress(_towerModeService->OnProgressChanged.Add([this] { OnValueChanged.Raise(); })) {}

    // The last checkpoint that was won, from 1.
    int GetCurrentValue() const override {
        // With checkpoints on floors 4 and 9, a CurrentFloor of 9 has index 1 and gives 2. The
        // initial CurrentFloor of -1 isn't found, which gives -1 + 1 = 0.
        return _towerModeService->GetCheckpointRawIndex(_towerModeService->Save().CurrentFloor) + 1;
    }

private:
    // Must stay declared above _progress, whose initializer already uses it; by then the
    // constructor's parameter has been moved from.
    Ref<TowerModeService> _towerModeService;
    ScopedConnection _progress;
};

TowerModeService::TowerModeService()
    : _settings(Assets::Load<TowerModeSettings>("campaign/tower/Settings")) {}

Task<> TowerModeService::InitializeAsync() {
    _isInitialized = true;
    // If the test is disabled now, nothing is subscribed, and a later event doesn't open the tower
    // by itself.
    if (_remoteConfigService->GetRemoteConfiguration<ABTowerModeDifficulty>()->IsEnabled()) {
        auto& handle = TowerModeInstanceHandle();
        handle.Changed.Add(this, [this](FeatureStatus) { FollowEvent(); });
        SaveHandler::OnLocalLiveFeatureTerminated().Add(this, &TowerModeService::OnEventTerminated);
        NakamaManager::OnPlayerChanged().Add(this, &TowerModeService::OnPlayerChanged);
        // The event may have become active before the subscription above, so its present status is
        // checked once here.
        if (handle.Status() == FeatureStatus::Active) Activate(handle.Instance()->FeatureDefinition());
    }
    return Task<>::Completed();
}

FeatureHandle<TowerModeInstance>& TowerModeService::TowerModeInstanceHandle() const {
    return _nakamaManager->FeatureInstancesManager()->Get<TowerModeInstance>();
}

void TowerModeService::FollowEvent() {
    const auto& handle = TowerModeInstanceHandle();
    // The server also lists an event that has just ended.
    if (handle.Status() != FeatureStatus::Active || handle.Instance()->FeatureDefinition().IsOver())
        return Deactivate();
    Activate(handle.Instance()->FeatureDefinition());
    Grindle::TrackCustomEventWithContext("tower_mode_activated");
}

// After a long sleep the next event may have taken its place already, without a change of the status.
void TowerModeService::OnEventTerminated(LiveFeatureDefinition event) {
    // The end of any other live feature arrives here too and must not close the tower.
    if (!_feature || event != *_feature) return;
    const auto& latest = TowerModeInstanceHandle().Instance();
    latest && latest->FeatureDefinition() != event ? FollowEvent() : Deactivate();
}

void TowerModeService::Activate(const LiveFeatureDefinition& feature) {
    // Stops the tickets of the previous event. It also leaves the tower closed if a step below
    // raises an error or returns early.
    Deactivate();
    LoadConfig();
    // LoadSave finds the record by _feature, so this has to be set first.
    _feature = feature;
    // If LoadSave fails, Save() raises an error instead of returning the progress of the previous
    // event.
    _save = nullptr;
    if (!LoadSave()) return;
    _isActive = true;
    _tickets = MakeOwned<TowerModeTicketSubService>(this);
    _tickets->PostInitializeAsync().Forget();
}

void TowerModeService::Deactivate() {
    // The object is stopped but kept, so TicketSubService() doesn't become null. Activate calls
    // Deactivate again after an event has ended, so Stop() can run twice on the same object.
    if (_tickets) _tickets->Stop();
    _isActive = false;
}

namespace {

// Without any health the player would lose at once.
void MendHealth(TowerModeChapterData& chapter) {
    constexpr int ofCampaign = 10;
    if (chapter.PlayerStartingHealth <= 0) {
        Log::Warning("The tower gives players no health; they have that of the campaign.");
        chapter.PlayerStartingHealth = ofCampaign;
    }
    for (auto& floor : chapter.Floors) {
        // The field is 0 by default, so a floor whose text leaves it out ends up here and gets 1.
        if (floor.PortalHealthMultiplier > 0) continue;
        Log::Warning(Format("The portal on floor {0} of the tower has no health; it gets the usual one.",
                            floor.FloorIndex));
        floor.PortalHealthMultiplier = 1;
    }
}

void CheckArmies(const TowerModeChapterData& chapter, std::size_t armies) {
    for (const auto& floor : chapter.Floors) {
        // std::cmp_less compares the signed index with the unsigned size by value, so -1 would
        // pass as less than 5; hence the separate test for negative numbers. This only warns.
        // GetTroopSetSo does the clamping: of 5 armies, index 7 gives number 4.
        if (floor.TroopSetIndex >= 0 && std::cmp_less(floor.TroopSetIndex, armies)) continue;
        Log::Warning(
            Format("There is no TroopSetIndex {0} for floor {1} of the tower, only 0 to {2} "
                   "(assets/campaign/Tower.txt, or remote values); the nearest one comes.",
                   floor.TroopSetIndex, floor.FloorIndex, armies - 1));
    }
}

}  // namespace

void TowerModeService::LoadConfig() {
    // This is a copy, so the repairs below don't touch the remote configuration, and new remote
    // floors count from the next Activate.
    _config = _remoteConfigService->GetRemoteConfiguration<ABTowerModeDifficulty>()
                  ->TowerModeNakamaConfig()
                  .Remote.TowerModeConfig;
    // Only the first chapter is played, so an empty one in front would hide a good one behind it.
    // If none is left, the packaged tower is used.
    std::erase_if(_config.Chapters, [](const auto& chapter) { return chapter.Floors.empty(); });
    if (_config.Chapters.empty())
        _config = ReadPackagedDocument<TowerModeConfig>("campaign/Tower.txt", {.RefuseUnknown = true});
    for (auto& chapter : _config.Chapters) {
        // Empty remote chapters are gone by now, so only the packaged document can fail here.
        if (chapter.Floors.empty()) throw FormatError("assets/campaign/Tower.txt: a chapter has no floors");
        // GetNextFloorIndexes returns floors only up to a checkpoint. Without one at the top, the
        // floors above the last checkpoint could not be played.
        chapter.Floors.back().IsCheckpoint = true;
        MendHealth(chapter);
        CheckArmies(chapter, _settings->TroopSets->TroopSets.size());
    }
}

bool TowerModeService::LoadSave() {
    if (SaveHandler::HasOtherSave<TowerModeSave>(*_feature)) {
        Log::Warning("Another version of the game has saved " + _feature->ID +
                     " in a way that this one doesn't know. That stays as it is, and the tower is closed.");
        return false;
    }
    const auto save = SaveHandler::GetOrCreateOfferSave<TowerModeSave>(*_feature);
    if (!save) throw InvalidOperationError("There are no records for " + _feature->ID + " now.");
    _save = save;
    // 0 means that the power hasn't been taken yet. Later loads keep the first value, so the
    // reward tier and the difficulty stay the same during the event.
    if (_save->DifficultySnapshot == 0) {
        _save->DifficultySnapshot = _gearService->GetTopCardTotalPower(8);
        _save->Save();
    }
    // The handle may hold the next event already, whose battle pass wouldn't belong to this save.
    if (const auto& event = TowerModeInstanceHandle().Instance();
        event && event->FeatureDefinition() == *_feature)
        _battlePassService->BuildTowerBattlePass(*_feature, event->BattlePassRemoteConfig(),
                                                 std::make_shared<TowerCheckpointProgressProvider>(this));
    return true;
}

void TowerModeService::OnPlayerChanged() {
    // The floors stay, while the save and the battle pass are loaded again for the new player. A
    // closed tower isn't opened by this.
    if (_isActive && !LoadSave()) Deactivate();
}

TowerModeSave& TowerModeService::Save() const {
    if (!_save) throw InvalidOperationError("There was no tower yet.");
    return *_save;
}

std::vector<int> TowerModeService::GetNextFloorIndexes() const {
    const auto& floors = GetCurrentChapterData().Floors;
    std::vector<int> next;
    // With checkpoints on floors 4 and 9, a CurrentFloor of -1 gives 0 to 4, and 4 gives 5 to 9.
    for (int floor = std::max(0, Save().CurrentFloor + 1); floor < std::ssize(floors); ++floor) {
        next.push_back(floor);
        if (floors[floor].IsCheckpoint) return next;
    }
    // Reached only when no floor is left, because LoadConfig makes the top floor a checkpoint.
    return {};
}

int TowerModeService::FloorsBelowRun() const {
    const auto floors = GetNextFloorIndexes();
    return floors.empty() ? 0 : floors.front();
}

int TowerModeService::GetTier() const {
    const auto& tiers = GetCurrentChapterData().RewardTiers;
    const double power = Save().DifficultySnapshot;
    // Both bounds are included and the search runs from the top, so the higher tier wins a shared
    // bound: with 0 to 100 and 100 to 200, a power of 100 gives tier 1. Tier 0 isn't tested; it
    // takes whatever fits no other range, and also an empty list.
    for (int tier = static_cast<int>(tiers.size()) - 1; tier > 0; --tier) {
        if (tiers[tier].DeckPowerMin <= power && power <= tiers[tier].DeckPowerMax) return tier;
    }
    return 0;
}

Ref<TroopSetSO> TowerModeService::GetTroopSetSo(int index) const {
    return UsefulExtensions::GetClamped(_settings->TroopSets->TroopSets, index);
}

std::vector<int> TowerModeService::GetAllCheckpoints() const {
    std::vector<int> checkpoints;
    for (int floor = 0; floor < GetFloorCount(); ++floor) {
        if (GetFloorData(floor).IsCheckpoint) checkpoints.push_back(floor);
    }
    return checkpoints;
}

int TowerModeService::GetCheckpointRawIndex(int floor) const {
    const auto checkpoints = GetAllCheckpoints();
    const auto found = std::ranges::find(checkpoints, floor);
    return found == checkpoints.end() ? -1 : static_cast<int>(found - checkpoints.begin());
}

std::vector<PendingReward> TowerModeService::RewardsOf(int floor) const {
    std::vector<PendingReward> rewards;
    // A floor may list fewer tiers than the chapter: a player of tier 2 gets entry 1 of two. A
    // floor without a list pays 100 BlueCoins at a checkpoint and nothing elsewhere.
    if (const auto& tiers = GetFloorData(floor).LevelRewards; !tiers.empty())
        rewards = tiers[std::min<std::size_t>(GetTier(), tiers.size() - 1)].LevelRewards;
    else if (GetFloorData(floor).IsCheckpoint)
        rewards = {{ItemNames::BlueCoins, 100, 0}};
    // This comes before Merge, so that Merge works on the rewards in their final form.
    for (PendingReward& reward : rewards) reward = ToUseful(reward);
    return Merge(rewards);
}

// The rewards themselves are stored, not the floor, so a later change of the configuration doesn't
// alter what was won.
void TowerModeService::AddTowerReward(int floor) { Save().AddTowerReward(RewardsOf(floor)); }

std::vector<PendingReward> TowerModeService::GetTowerRewardsPerFloor() const {
    std::vector<PendingReward> rewards;
    // This changes the save although the function is const, so don't call it just to show the
    // rewards.
    for (const auto& floor : Save().GetAndClearTowerRewards())
        rewards.insert(rewards.end(), floor.begin(), floor.end());
    return rewards;
}

std::vector<std::vector<PendingReward>> TowerModeService::GetAllRewardsInCheckpoints() const {
    std::vector<std::vector<PendingReward>> all;
    // These are the rewards for the player's own tier; nothing is claimed or removed.
    for (const int floor : GetAllCheckpoints()) all.push_back(RewardsOf(floor));
    return all;
}

bool TowerModeService::RefreshNotifPill() const {
    // Has to come first: the save and _tickets, used below, are missing before the first event.
    if (!_isActive) return false;
    const auto pass = _battlePassService->Get(BattlePassService::TOWER_BP_ID);
    // Tested before IsFinish(), because a finished tower can still have rewards to claim.
    if (pass && pass->HasUnclaimedRewards()) return true;
    if (IsFinish()) return false;
    // CanPurchase needs somewhere to put the price; only its answer is used here.
    std::unique_ptr<CurrencyTransaction> price;
    return _tickets->CanPurchase(_currencyService->Get(ItemNames::TowerModeTicket), price);
}

Ref<TowerModeService> GetTowerModeService() { return BaseGameContext::Get<TowerModeService>(); }

}  // namespace ombrik
