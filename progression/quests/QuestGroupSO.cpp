/*
 * Passes progress, claims and resets on to the quests of a group, and sums up how far they are.
 * The group keeps no progress of its own, so its totals are computed from the quests on each call.
 */
#include "progression/quests/QuestGroupSO.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/system/Device.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

DESCRIBE(QuestGroupSO, QuestGroupType, TrackId, Quests, NoDuplicateGoalType, ID)

QuestGroupSO::QuestGroupSO() : ID(Device::NewUuid()) {}

std::vector<Ref<QuestSO>> QuestGroupSO::AddQuestProgress(QuestGoalTypeTag goalType, int amount, int subType,
                                                         const std::string& trackId) {
    std::vector<Ref<QuestSO>> reached;
    for (const auto& quest : Quests) {
        if (!quest->Counts(goalType, subType)) continue;
        // A refused amount goes to the failure handler, and the quest is left out of the result.
        if (!quest->Validate(amount)) {
            quest->OnFailedValidation();
            continue;
        }
        const bool wasCompleted = quest->IsCompleted();
        // With validation, the amount is a value to be tested: a 12 that passes adds 1, not 12.
        quest->AddProgression(quest->ShouldBeValidated() ? 1 : amount);
        // Only the step to completion is reported, not later progress.
        if (!wasCompleted && quest->IsCompleted()) {
            const bool hasTrack = trackId.find_first_not_of(' ') != std::string::npos;
            const bool isWeekly = QuestGroupType == QuestGroupType::Weekly;
            QuestReports::Completed.Raise(*quest, hasTrack ? trackId : isWeekly ? "weekly" : "daily");
        }
        reached.push_back(quest);
    }
    return reached;
}

bool QuestGroupSO::TryClaimQuest(const QuestSO& data) {
    // Compares ids, so the caller may hold another object for the same quest.
    const auto found = std::ranges::find(Quests, data.ID, [](const auto& quest) { return quest->ID; });
    if (found == Quests.end()) return false;
    (*found)->ClaimReward();
    return true;
}

void QuestGroupSO::ResetData() {
    for (const auto& quest : Quests) quest->ResetProgression();
}

int QuestGroupSO::GetGroupMaxProgression() const {
    int sum = 0;
    for (const auto& quest : Quests) sum += quest->GoalAmount;
    return sum;
}

int QuestGroupSO::GetGroupCurrentProgression() const {
    int sum = 0;
    for (const auto& quest : Quests) sum += quest->GetProgression();
    return sum;
}

float QuestGroupSO::GetGroupProgression() const {
    const int all = GetGroupMaxProgression();
    // A group without any goal amount gives 0 instead of dividing by zero. The casts keep the
    // fraction: 3 of 12 is 0.25.
    return all == 0 ? 0 : static_cast<float>(GetGroupCurrentProgression()) / static_cast<float>(all);
}

}  // namespace ombrik
