#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "persistence/local/SavedValue.h"
#include "progression/quests/ActivityTrackConfig.h"
#include "progression/quests/QuestGroupSO.h"

namespace ombrik {

// One series of quests, such as the daily ones: some quests from a pool, the XP that they have given, and the
// milestones that this XP unlocks. When its period is over, it begins again with the next pool.
class ActivityTrack : public Object {
    DESCRIBED_CLASS(ActivityTrack, Object)

public:
    explicit ActivityTrack(Ref<ActivityTrackConfig> config);
    bool Initialize();  // loads the quests of the last start; false if it has no id

    const std::string& TrackId() const { return _config->TrackId; }
    const std::string& DisplayName() const { return _config->DisplayName; }
    QuestGroupType LegacyGroupType() const { return _config->LegacyGroupType; }
    const std::vector<Ref<QuestGroupSO>>& QuestPools() const { return _config->QuestPools; }
    // Null before the first pick.
    Ref<QuestGroupSO> ActiveQuestGroup() const { return _activeQuestGroup.get(); }

    // Quests.
    std::vector<Ref<QuestSO>> AddQuestProgress(QuestGoalTypeTag goalType, int amount, int subType);
    bool ContainsQuest(const std::string& questId) const;
    Ref<QuestSO> TryFindQuestById(const std::string& questId) const;  // looks in the pools; may return null
    bool HasPendingQuestsToClaim() const { return !GetPendingQuestsToClaim().empty(); }
    std::vector<Ref<QuestSO>> GetPendingQuestsToClaim() const;

    // XP and milestones.
    struct XPChange {
        int Previous = 0, Current = 0;
        std::vector<int> NewlyUnlockedMilestones;
    };
    // False if the quest isn't complete, has been claimed, or isn't active.
    bool TryClaimQuest(const Ref<QuestSO>& quest, XPChange& change);
    XPChange AddXP(int xpAmount);
    int CurrentXP() const { return _currentXP; }
    int GetMaxXP() const;
    // If all active quests together give less XP than the last milestone requires, the requirements are scaled down.
    const std::vector<ActivityMilestone>& Milestones() const { return _scaledMilestones; }
    bool IsMilestoneUnlocked(int milestoneIndex) const;
    bool IsMilestoneClaimed(int milestoneIndex) const;
    std::vector<int> GetUnclaimedMilestones() const;
    // Whatever waits is lost when the period ends.
    bool HasRewardsToClaim() const { return HasPendingQuestsToClaim() || !GetUnclaimedMilestones().empty(); }
    // Marks it as claimed. Grant its rewards in the same call. Empty if it can't be claimed.
    std::optional<ActivityMilestone> TryClaimMilestone(int milestoneIndex);

    // Periods. They go by the network's clock.
    bool CheckTimerAndRefreshIfNeeded();  // true when a new one has begun
    TimeSpan GetRemainingTime() const;
    DateTime StartDate() const { return _currentStartDate.Value(); }
    TimeSpan Period() const;
    void RefreshActiveQuests(bool resetPoolQuests);  // picks new ones
    void Reset(bool resetPoolIndex);
    int GetCurrentPoolIndex() const { return _currentIndex; }
    Ref<QuestGroupSO> GetCurrentPoolGroup() const;  // or null
    std::string GetCurrentGroupDebugName() const;

    // For developers.
    void AdvanceOneDay() { ShiftStart(TimeSpan::FromDays(1)); }
    void AdvanceOneHour() { ShiftStart(TimeSpan::FromHours(1)); }
    void SetToOneMinute(int seconds);  // despite the name: the period ends after that many seconds

private:
    void ShiftStart(TimeSpan back) { _currentStartDate = _currentStartDate.Value() - back; }
    void ClampCurrentIndex();
    void AdvancePoolGroup();
    void TryResumeActiveQuestsList();
    std::vector<Ref<QuestSO>> Pick(const QuestGroupSO& pool) const;
    void CreateRuntimeQuestGroup(std::vector<Ref<QuestSO>> quests);
    void RecomputeScaledMilestones();
    std::set<int> GetClaimedMilestoneSet() const;
    void SaveClaimedMilestoneSet(const std::set<int>& indexes);

    Ref<ActivityTrackConfig> _config;
    mutable SavedInt _currentIndex, _currentXP;
    mutable SavedDateTime _currentStartDate;
    SavedString _activeQuestsList;
    mutable SavedString _claimedMilestones;
    std::vector<ActivityMilestone> _scaledMilestones;
    std::unique_ptr<QuestGroupSO> _activeQuestGroup;
};

}  // namespace ombrik
