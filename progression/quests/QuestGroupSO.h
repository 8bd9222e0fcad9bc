#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class QuestSO;

// Quests that belong together: a pool from which a track picks, or those that it has picked.
class QuestGroupSO : public Asset {
    DESCRIBED_CLASS(QuestGroupSO, Asset)

public:
    QuestGroupSO();

    // Passes progress to the quests. Returns those with this goal, even if their progress didn't change.
    std::vector<Ref<QuestSO>> AddQuestProgress(QuestGoalTypeTag goalType, int amount, int subType) {
        return AddQuestProgress(goalType, amount, subType, TrackId);
    }
    std::vector<Ref<QuestSO>> AddQuestProgress(QuestGoalTypeTag goalType, int amount, int subType,
                                               const std::string& trackId);
    // Marks it as claimed, whether or not it is complete. False if it isn't in the group.
    bool TryClaimQuest(const QuestSO& data);
    void ResetData();

    int GetGroupMaxProgression() const;
    int GetGroupCurrentProgression() const;
    float GetGroupProgression() const;  // from 0 to 1

    ombrik::QuestGroupType QuestGroupType{};
    std::string TrackId = "daily";
    std::vector<Ref<QuestSO>> Quests;
    bool NoDuplicateGoalType = false;  // never picks two quests with the same goal
    std::string ID;
};

}  // namespace ombrik
