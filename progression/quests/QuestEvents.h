#pragma once

#include <string>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class ActivityTrack;
class QuestSO;

// Events of quests. A listener that fails can't prevent a claim.
struct QuestEvents {
    using Quests = std::vector<Ref<QuestSO>>;

    // With the amount of progress; 0 if the quests were picked, reset or claimed.
    static inline Announcement<const Quests&, double> OnQuestUpdate;
    static inline Announcement<const Quests&> OnQuestCompleted;  // their rewards can be claimed
    static inline Announcement<Vec3, const Ref<QuestSO>&> OnQuestClaimed;
    static inline Announcement<const std::string&, int, int> OnXPAdded;  // track, added XP, new total
    static inline Announcement<const std::string&, int> OnMilestoneUnlocked, OnMilestoneClaimed;
    static inline Announcement<const std::string&> OnTrackReset;
};

// Events for analytics.
struct QuestReports {
    // Progress that quests can count: goal, amount and sub-type.
    static inline Announcement<QuestGoalTypeTag, int, int> Counted;
    static inline Announcement<> FeatureUnlocked;
    static inline Announcement<const ActivityTrack&> Initialized;
    static inline Announcement<const QuestSO&, const std::string&> Completed, Claimed;  // with the track
};

}  // namespace ombrik
