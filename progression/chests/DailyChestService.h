#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/currencies/CurrencySO.h"
#include "items/rewards/Chest.h"
#include "items/rewards/RewardSystem.h"
#include "platform/data/DateTime.h"
#include "progression/chests/DailyChestSave.h"

namespace ombrik {

class CurrencyTransaction;
class DailyChestConfig;
class FeatureUnlockerService;
class GameplayAnalyticsService;
class ItemService;
class NakamaManager;
class NotificationService;
class RemoteConfigService;
class Timer;
class TimerManager;

// The chests that can stand in the slots.
class DailyChestSO : public Asset {
    DESCRIBED_CLASS(DailyChestSO, Asset)

public:
    std::vector<Ref<ChestSO>> Chests;  // an upgrade makes one the next
    Ref<CurrencySO> UpgradeCurrency;
};

// In percent of a chest.
struct ChestProgressResult {
    float PreviousProgress = 0, EarnedProgress = 0, NewProgress = 0;
    bool ChestAwarded = false;
};

// The chests of the day. Each run brings the player nearer to the next one, which then stands in a slot of the lobby. There it
// can become a better one, for boss gems and with some luck, until it is opened. Once a day all slots are cleared.
class DailyChestService : public Service, public ISceneAwareServiceAsync, public IItemSystem {
    DESCRIBED_CLASS(DailyChestService, Service)

public:
    static constexpr const char* FEATURE_LOCK_ID = "DailyChest";

    DailyChestService();
    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;
    void Refresh();  // at each visit of the lobby

    const DailyChestSO& Settings() const { return *_settings; }
    const DailyChestConfig& Config() const;
    bool IsFeatureEnabled() const;
    bool IsFeatureEnabledNextLevel() const;
    bool IsFeatureEnableAndIsUnlockLevel() const;  // the player gets the first chest
    bool IsUnlocked() const;                       // the lobby shows it
    bool IsUiEnabled() const { return IsFeatureEnabled() && IsUnlocked(); }

    // The way to the next chest.
    bool HasCheckpoints() const;                             // some fights of a run fill a part of it
    void EarnChestProgress(int wavesCompleted, bool isWon);  // a run paid twice, after a revive, counts once
    const ChestProgressResult& LastProgressResult() const { return _lastProgressResult; }
    float ChestProgressPercent() const;
    void ClaimChestProgress();  // a full one becomes a chest, if there is a slot for it

    // The slots. What belongs to none is null, -1 or false.
    const std::vector<SlotSave>& Slots() const;
    std::shared_ptr<Chest> ChestAt(int slot) const;  // also an opened one
    int GetFirstChest() const;                       // that can be opened
    int GetEmptySlot() const;
    bool HasAvailableSlot() const;  // besides those for the chests that wait to be granted
    int GetChestIndex(const ChestSO& chest) const;
    int GetMaxUpgrade(ItemNames chest) const;  // how many better ones there are
    bool CanUpgradeChestAtSlot(int slot) const;
    bool CanDropUpgradeGems() const;  // the player has fewer than can be used
    // Takes nothing while the chest in that slot can't be made better.
    std::shared_ptr<CurrencyTransaction> GetUpgradeTransaction(int slot) const;
    ChestUpgradeStatus UpgradeChestAtSlot(int slot);  // once that was paid
    std::vector<RewardData> OpenChest(int slot, TransactionLocation location);
    std::shared_ptr<Timer> ResetTimer() const { return _resetTimer; }

    Event<const std::shared_ptr<Chest>&> onChestGain;
    Event<int> onChestUpgradeAtSlot, onChestOpenAtSlot;

    // Chests from elsewhere.
    struct OpenedChest {
        std::shared_ptr<ombrik::Chest> Chest;
        std::vector<RewardData> Rewards;
    };
    OpenedChest ClaimChest(ItemNames id, TransactionLocation location);  // opened at once, without a slot
    void AwardFTUEChest(TransactionLocation location);
    Types Type() const override { return Types::DAILYCHEST; }
    void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
               const RegisterRewardData& onGranted) override;  // those without a free slot are lost

    // What a level can bring, and the gems of an elite enemy.
    std::vector<std::shared_ptr<ItemDrop>> GetLevelDropInfos() const;
    RewardAmountPair GetUpgradeChestCurrencyReward() const;
    void OnLevelLost();  // its chests and gems aren't paid

    // For the lesson about chests, and for developers.
    void EnsureHasChest();
    void EnsureHasBossGems(int amount);
    void SetOverrideChestAndGemDrops(ItemNames chest, int gemAmount);
    // Below 0: none. Returns what held before, for whoever borrows it.
    float SetOverrideUpgradeRate(float rate) { return std::exchange(_forcedUpgradeRate, rate); }

private:
    DailyChestSave& Save() const;
    void LoadSave();
    void InitializeSave();
    TimeSpan Period() const;
    void CheckReset();
    void StartResetTimer();
    void OnReset();
    std::shared_ptr<Chest> NewChest(const Ref<ChestSO>& settings, int level) const;
    void PutChest(int slot, const Ref<ChestSO>& settings);
    Ref<ChestSO> RollChestRarity() const;
    int UpgradeLeft(const SlotSave& slot) const;
    void TrackSlot(int slot, const SlotSave& state) const;
    void NotifyChestOpen(ItemNames chest) const;

    Inject<ItemService> _itemService;
    Inject<TimerManager> _timerManager;
    Inject<FeatureUnlockerService> _featureUnlockerService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<GameplayAnalyticsService> _analyticsService;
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
