#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/data/Geometry.h"
#include "progression/quests/ActivityTrack.h"
#include "progression/quests/QuestEvents.h"

namespace ombrik {

class FeatureUnlockerService;
class FlyingCurrencyService;
class ItemService;
class NotificationService;
class RemoteConfigService;
class SceneObject;

// Daily and weekly quests. It listens to the events of the game, translates them into progress, and passes
// that to the tracks; only this service changes quests. Events before the feature is unlocked are ignored.
class ActivityService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(ActivityService, Service)

public:
    using Quests = QuestEvents::Quests;
    using TrackConfigs = std::vector<Ref<ActivityTrackConfig>>;
    static constexpr const char* MissionsUnlockId = "MissionsUnlockDisplay";
    static constexpr const char* BossLevelGoalId = "bossLevel";

    ActivityService();  // creates the game's own tracks
    explicit ActivityService(TrackConfigs trackConfigs, TrackConfigs abStaticTrackConfigs = {});
    ~ActivityService() override;
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override;
    void BuildTracks();                // from what is saved, so also after a change of the account
    void LateInitialize();             // called once, after the first main scene
    void TryToActivateQuestsSystem();  // called at each visit of the lobby

    // Progress and claims.
    void AddQuestGoalProgress(QuestGoalTypeTag goalType, int amount, int subType);
    void AddQuestGoalProgress(QuestGoalTypeTag goalType, int amount, const std::string& uniqueId) {
        AddQuestGoalProgress(goalType, amount, StableHash(uniqueId));
    }
    // If that isn't possible, the reason is logged. The XP flies from `source`.
    void ClaimQuestRewards(const Ref<SceneObject>& source, const Ref<QuestSO>& quest);
    bool TryClaimMilestone(const std::string& trackId, int milestoneIndex, Vec3 source);
    // Opens the page where the player can work on the quest.
    void ExecuteCTA(const Ref<QuestSO>& quest);
    void ExecuteCTA(CTAType ctaType);

    // For a missing track these return null, 0 or an empty list.
    std::vector<Ref<ActivityTrack>> GetTracks() const;
    Ref<ActivityTrack> GetTrack(const std::string& trackId) const;  // ignores upper and lower case
    Ref<ActivityTrack> GetTrack(QuestGroupType groupType) const;
    Ref<ActivityTrack> GetTrackByQuestId(const std::string& questId) const;
    std::optional<std::string> TryGetTrackIdByQuestId(const std::string& questId) const;
    Ref<QuestSO> GetQuestById(const std::string& questId) const;  // looks in all pools
    std::optional<QuestGroupType> TryGetQuestGroupTypeById(const std::string& questId) const;
    bool HasPendingQuestsToClaim() const;
    bool HasPendingQuestsToClaim(QuestGroupType groupType) const;
    bool HasRewardsToClaim() const;  // of quests or milestones
    bool HasRewardsToClaim(QuestGroupType groupType) const;
    Quests GetPendingQuestsToClaim() const;
    Ref<QuestGroupSO> ResumeAndGetActiveQuestGroup(QuestGroupType groupType) const {
        return GetActiveQuestGroupNoRefresh(groupType);
    }
    Ref<QuestGroupSO> GetActiveQuestGroupNoRefresh(QuestGroupType groupType) const;
    std::string GetRemainingTime(QuestGroupType groupType) const;
    int GetQuestProgression(const Ref<QuestSO>& quest) const;
    std::vector<int> GetUnclaimedMilestones(const std::string& trackId) const;
    int GetCurrentTrackXP(const std::string& trackId) const;
    int GetTrackMaxXP(const std::string& trackId) const;

    // The feature.
    bool QuestsEnabled = false;
    void EnableQuests();
    void DisableQuests() { QuestsEnabled = false; }
    bool AreQuestsLocked() const;
    void UnlockQuests();
    bool IsUIMissionButtonUnlocked() const;
    void ResetQuestsSystem();
    void RefreshTrack(QuestGroupType groupType, bool resetPoolQuests);

    // For developers.
    void AdvanceOneDay();
    void AdvanceOneHour();
    void SetToOneMinute(int seconds);
    void CheatSimulateNewDayLaunch();

private:
    using Translation = std::function<void(const NotificationEventData&)>;

    void DefineNotificationMap();
    void MainNotificationCallback(const NotificationEvent& event, NotificationEventData data);
    void Report(QuestGoalActionType action);
    void ReportDay();
    void StartTimerLoop();
    static Task<> CheckTimersLoopAsync(Ref<ActivityService> self);
    static void CheckTimer(ActivityTrack& track);
    static void TellOfActiveQuests(const ActivityTrack& track);
    void GrantMilestoneRewards(const ActivityMilestone& milestone, Vec3 source) const;
    void OnGameEnded(const NotificationEventData& data, bool isWin);
    void OnEntityKilled(const NotificationEventData& data);
    void OnGearSummoned(const NotificationEventData& data);
    void OnGearSacrifice(const NotificationEventData& data);

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<FeatureUnlockerService> _featureUnlockerService;
    Inject<NotificationService> _notificationService;
    Inject<ItemService> _itemService;
    Inject<FlyingCurrencyService> _flyingCurrencyService;

    TrackConfigs _defaultTrackConfigs, _abStaticTrackConfigs, _trackConfigs;
    std::vector<std::unique_ptr<ActivityTrack>> _tracks;
    std::map<QuestGroupType, Ref<ActivityTrack>> _tracksByLegacyType;
    std::unordered_map<const NotificationEvent*, Translation> _notificationsMap;
    bool _isTimerRunning = false;
};

Ref<ActivityService> GetActivityService();  // null where there is none

}  // namespace ombrik
