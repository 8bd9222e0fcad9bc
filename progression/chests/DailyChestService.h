#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/currencies/CurrencySO.h"
#include "items/rewards/Chest.h"
#include "items/rewards/RewardSystem.h"
#include "platform/core/Announcement.h"
#include "platform/data/DateTime.h"
#include "progression/chests/DailyChestSave.h"

namespace ombrik {

class CurrencyTransaction;
class DailyChestConfig;
class FeatureUnlockerService;
class ItemService;
class NakamaManager;
class NotificationService;
class RemoteConfigService;
class Timer;
class TimerManager;

// All kinds of daily chests.
class DailyChestSO : public Asset {
    DESCRIBED_CLASS(DailyChestSO, Asset)

public:
    std::vector<Ref<ChestSO>> Chests;  // an upgrade turns a chest into the next one
    Ref<CurrencySO> UpgradeCurrency;
};

// In percent of a full chest.
struct ChestProgressResult {
    float PreviousProgress = 0, EarnedProgress = 0, NewProgress = 0;
    bool ChestAwarded = false;
};

// The daily chests. Each run brings progress towards the next one, which is then put into a slot of the lobby.
// There boss gems can upgrade it, with some luck, until it is opened. Once a day all slots are cleared.
class DailyChestService : public Service, public ISceneAwareServiceAsync, public IItemSystem {
    DESCRIBED_CLASS(DailyChestService, Service)

public:
    static constexpr const char* FEATURE_LOCK_ID = "DailyChest";

    DailyChestService();
    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;
    void Refresh();  // call it at each visit of the lobby

    const DailyChestSO& Settings() const { return *_settings; }
    const DailyChestConfig& Config() const;
    bool IsFeatureEnabled() const;
    bool IsFeatureEnabledNextLevel() const;
    bool IsFeatureEnableAndIsUnlockLevel() const;  // has reached the level of the first chest
    bool IsUnlocked() const;                       // whether the lobby shows the chests
    bool IsUiEnabled() const { return IsFeatureEnabled() && IsUnlocked(); }

    // Progress towards the next chest.
    bool HasCheckpoints() const;  // whether single fights of a run bring progress
    // Call it after the player's level has gone up. The victory on the level that unlocks the feature brings the first chest
    // at once. A run that ends twice after a revive counts once.
    void EarnChestProgress(int wavesCompleted, bool isWon);
    const ChestProgressResult& LastProgressResult() const { return _lastProgressResult; }
    float ChestProgressPercent() const;
    // An interrupted run keeps it, because a defeat that was revived may have brought progress already.
    float ProgressBeforeRun() const { return _progressBeforeRun.value_or(ChestProgressPercent()); }
    void RecallProgressBeforeRun(float percent) {
        _progressBeforeRun = std::min(percent, ChestProgressPercent());
    }
    void ClaimChestProgress();  // a full bar becomes a chest, if a slot is free

    // Functions for a slot or chest that doesn't exist return null, -1 or false.
    const std::vector<SlotSave>& Slots() const;
    std::shared_ptr<Chest> ChestAt(int slot) const;  // opened ones too
    int GetFirstChest() const;                       // the first slot with a chest that can be opened
    int GetEmptySlot() const;
    bool HasAvailableSlot() const;  // beside the slots for chests that are still to be granted
    int GetChestIndex(const ChestSO& chest) const;
    int GetMaxUpgrade(ItemNames chest) const;  // how many better kinds there are
    bool CanUpgradeChestAtSlot(int slot) const;
    float UpgradeChanceAtSlot(int slot) const;  // of the next attempt; 0 without a chest
    bool CanDropUpgradeGems() const;            // whether the player has fewer gems than he can use
    // Costs nothing if the chest in that slot can't be upgraded.
    std::shared_ptr<CurrencyTransaction> GetUpgradeTransaction(int slot) const;
    ChestUpgradeStatus UpgradeChestAtSlot(int slot);  // call it after the payment
    std::vector<RewardData> OpenChest(int slot, TransactionLocation location);
    std::shared_ptr<Timer> ResetTimer() const { return _resetTimer; }

    Event<const std::shared_ptr<Chest>&> onChestGain;
    Event<int> onChestUpgradeAtSlot, onChestOpenAtSlot;
    // For analytics: the time until all slots are cleared, and which one has changed how.
    static inline Announcement<TimeSpan, int, const SlotSave&> SlotChanged;

    // Chests that don't come from a slot.
    struct OpenedChest {
        std::shared_ptr<ombrik::Chest> Chest;
        std::vector<RewardData> Rewards;
    };
    OpenedChest ClaimChest(ItemNames id, TransactionLocation location);  // opens it at once
    void AwardFTUEChest(TransactionLocation location);
    Types Type() const override { return Types::DAILYCHEST; }
    // Chests without a free slot are opened at once.
    void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
               const RegisterRewardData& onGranted) override;

    // What a level can give, and the number of gems from an elite enemy.
    std::vector<std::shared_ptr<ItemDrop>> GetLevelDropInfos() const;
    // `settled` is what an interrupted run has kept of OverrideGemDrops.
    RewardAmountPair GetUpgradeChestCurrencyReward(int settled = 0) const;
    void OnLevelLost();  // drops the chests and gems of the level

    // For the tutorial about chests, and for developers.
    void EnsureHasChest();
    void EnsureHasBossGems(int amount);
    void SetOverrideChestAndGemDrops(ItemNames chest, int gemAmount);
    void SetOverrideGemDrops(int gemAmount) { _forcedGemAmount = gemAmount; }
    int OverrideGemDrops() const { return std::max(0, _forcedGemAmount); }  // 0 for none
    void OnReset();  // begins a new day for the slots, whatever the time is
    // Below 0 means no override. Returns the former value, so that callers can restore it.
    float SetOverrideUpgradeRate(float rate) { return std::exchange(_forcedUpgradeRate, rate); }

private:
    DailyChestSave& Save() const;
    void LoadSave();
    void LoadSlots();  // unless that is done; for chests that come while the lobby shows none
    void InitializeSave();
    TimeSpan Period() const;
    void CheckReset();
    void StartResetTimer();
    std::shared_ptr<Chest> NewChest(const Ref<ChestSO>& settings, int level) const;
    void PutChest(int slot, const Ref<ChestSO>& settings);
    // Shows their contents after other popups, and after chests with a lower `order`.
    void OpenAtOnce(const Ref<ChestSO>& chest, int amount, TransactionLocation location, int order = 0);
    Ref<ChestSO> RollChestRarity() const;
    int UpgradeLeft(const SlotSave& slot) const;
    void TrackSlot(int slot, const SlotSave& state) const;
    void NotifyChestOpen(ItemNames chest) const;

    Inject<ItemService> _itemService;
    Inject<TimerManager> _timerManager;
    Inject<FeatureUnlockerService> _featureUnlockerService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NotificationService> _notificationService;
    Inject<NakamaManager> _nakamaManager;

    Ref<DailyChestSO> _settings;
    std::map<ItemNames, ChestDrop> _serializedDrops;
    std::vector<std::shared_ptr<Chest>> _chests;  // by slot
    std::shared_ptr<Timer> _resetTimer;
    ChestProgressResult _lastProgressResult;
    std::optional<float> _progressBeforeRun;
    std::optional<ItemNames> _forcedChest;
    int _forcedGemAmount = -1;
    float _forcedUpgradeRate = -1;
};

Ref<DailyChestService> GetDailyChestService();

}  // namespace ombrik
