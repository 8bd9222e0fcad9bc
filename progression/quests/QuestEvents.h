#pragma once

#include <string>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class ActivityTrack;
class QuestSO;

// What happens to quests. Nobody who listens can hold up a claim.
struct QuestEvents {
    using Quests = std::vector<Ref<QuestSO>>;

    // The amount that was reported; 0 when the quests were picked, reset or claimed.
    static inline Announcement<const Quests&, double> OnQuestUpdate;
    static inline Announcement<const Quests&> OnQuestCompleted;  // their rewards wait
    static inline Announcement<Vec3, const Ref<QuestSO>&> OnQuestClaimed;
    static inline Announcement<const std::string&, int, int> OnXPAdded;  // track, granted, now
    static inline Announcement<const std::string&, int> OnMilestoneUnlocked, OnMilestoneClaimed;
    static inline Announcement<const std::string&> OnTrackReset;
};

// What is measured of them.
struct QuestReports {
    // Something that quests could count: the goal, the amount and the sub-type.
    static inline Announcement<QuestGoalTypeTag, int, int> Counted;
    static inline Announcement<> FeatureUnlocked;
    static inline Announcement<const ActivityTrack&> Initialized;
    static inline Announcement<const QuestSO&, const std::string&> Completed, Claimed;  // with the track
};

}  // namespace ombrik
