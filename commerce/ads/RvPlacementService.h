#pragma once

#include <optional>
#include <set>

#include "common/names/ItemId.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/data/DateTime.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class Json;
class NakamaManager;
class NotificationService;
class RemoteConfigService;
class RvPlacementRemoteConfig;
struct RvPlacement;
struct RvPlacementParamsSaveData;

// Decides where and how often videos are offered.
class RvPlacementService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(RvPlacementService, Service)

public:
    static constexpr const char* PLACEMENT_CONSECUTIVE_LOSS_KEY = "consecutive_loss";

    static constexpr const char* PLACEMENT_CHEST_UPGRADE_CHIP_KEY = "chest_upgrade_chip";

    static constexpr const char* PLACEMENT_ROTATING_DAILY_KEY = "rotating_daily";

    struct Counter {
        int Watched = 0, Required = 0;
    };

    Task<> PostInitializeAsync() override;
    bool IsEnabled() const;

    int CurrentLevel = -1;  // the level that was lost last; -1 after a victory

    // Chests for players who have lost: each costs some videos, which may be watched after several losses.
    // When all chests are given there is a pause, and then they begin anew.
    bool IsConsecutiveRvAvailable();  // once for each lost level
    void SetConsecutiveRvLevelFailed();
    OrderedMap<ItemNames, Counter> GetConsecutiveRvCounters() const;
    Counter IncreaseConsecutiveRvCounter(ItemNames chest);
    bool IsConsecutiveRvCapped() const;

    // A video that makes the chest of the day a better one. After a number of them there is a pause.
    bool IsChestUpgradeChipRvAvailable();

    // A small pack of the shop, by the same rule.
    bool IsIAPRvAvailable(const std::string& placementId) { return IsWithinLimits(placementId); }

    // A video can complete a quest that the player has partly done, a limited number of times in each period of its track.
    bool IsQuestRvAvailable(float completedPercent, bool isCompleted, const std::string& placementId) const;
    void BeginPeriod(const std::string& placementId, DateTime start);  // forgets the videos before it

    // The gift of the shop, another one each time. BossGem is only given to players who can use it already.
    struct Gift {
        ItemNames Item{};
        int Amount = 0;
    };
    std::optional<Gift> RotatingDaily();  // empty while there is none
    void SetNextRandomRotatingReward();
    void ResetRandomFreebieTimer();

    int GetPlacementCounter(const std::string& placementId) const;  // how many videos are left
    int GetCooldown(const std::string& placementId) const;          // in seconds; -1 for an unknown one
    DateTime GetNextClaimTime(const std::string& placementId) const;
    void IncreaseRvCounter(const std::string& placementId);  // notes that one more was claimed
    void SetNextClaimTime(const std::string& placementId);   // its pause begins now
    void ResetPlacementData(const std::string& placementId);
    void ResetAllData();

private:
    bool IsWithinLimits(const std::string& placementId);
    std::optional<Gift> PickRandomReward(const RvPlacement& placement) const;
    const RvPlacement* GetPlacement(const std::string& id) const;  // null if there is none
    RvPlacementParamsSaveData& Entry(const std::string& placementId) const;
    void Save() const;
    bool IsResting(const std::string& placementId, const Json& until);
    void OnGameQuit(NotificationEventData) { ForgetLoss(); }
    void ForgetLoss() { CurrentLevel = -1; }

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NotificationService> _notificationService;
    LazyInject<NakamaManager> _nakamaManager;
    Ref<RvPlacementRemoteConfig> _remoteConfig;
};

Ref<RvPlacementService> GetRvPlacementService();

}  // namespace ombrik
