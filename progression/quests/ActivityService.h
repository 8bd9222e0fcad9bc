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

// Quests by day and by week. It hears every event of the game, says what that is worth for quests, and hands it to the
// tracks; nobody else changes a quest. What happens before the feature is open counts for nothing.
class ActivityService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(ActivityService, Service)

public:
    using Quests = QuestEvents::Quests;
    using TrackConfigs = std::vector<Ref<ActivityTrackConfig>>;
    static constexpr const char* MissionsUnlockId = "MissionsUnlockDisplay";
    static constexpr const char* BossLevelGoalId = "bossLevel";

    ActivityService();  // with the game's own tracks
    explicit ActivityService(TrackConfigs trackConfigs, TrackConfigs abStaticTrackConfigs = {});
    ~ActivityService() override;
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override;
    void LateInitialize();             // once, after the first main scene
    void TryToActivateQuestsSystem();  // at each visit of the lobby

    // Progress and claims.
    void AddQuestGoalProgress(QuestGoalTypeTag goalType, int amount, int subType);
    void AddQuestGoalProgress(QuestGoalTypeTag goalType, int amount, const std::string& uniqueId) {
        AddQuestGoalProgress(goalType, amount, StableHash(uniqueId));
    }
    // What stands against it is logged. The XP flies from the source.
    void ClaimQuestRewards(const Ref<SceneObject>& source, const Ref<QuestSO>& quest);
    bool TryClaimMilestone(const std::string& trackId, int milestoneIndex, Vec3 source);
    // Leads the player to where the quest is played.
    void ExecuteCTA(const Ref<QuestSO>& quest);
    void ExecuteCTA(CTAType ctaType);

    // What there is. Whoever asks for a track that isn't there gets null, 0 or nothing.
    std::vector<Ref<ActivityTrack>> GetTracks() const;
    Ref<ActivityTrack> GetTrack(const std::string& trackId) const;  // whatever its letters' case
    Ref<ActivityTrack> GetTrack(QuestGroupType groupType) const;
    Ref<ActivityTrack> GetTrackByQuestId(const std::string& questId) const;  // among active quests
    std::optional<std::string> TryGetTrackIdByQuestId(const std::string& questId) const;
    Ref<QuestSO> GetQuestById(const std::string& questId) const;  // in all pools
    std::optional<QuestGroupType> TryGetQuestGroupTypeById(const std::string& questId) const;
    bool HasPendingQuestsToClaim() const;
    bool HasPendingQuestsToClaim(QuestGroupType groupType) const;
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

    void BuildTracks();
    void DefineNotificationMap();
    void MainNotificationCallback(const NotificationEvent& event, NotificationEventData data);
    void OnFeatureUnlocked(std::string lockId);
    void ReportLaunch();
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
