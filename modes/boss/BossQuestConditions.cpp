#include <algorithm>

#include "modes/boss/BossModeService.h"
#include "platform/data/Describe.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestParts.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

namespace {

// Whether there is a boss that can be fought and fulfils the condition.
bool IsAnyBossOpen(auto condition) {
    const auto service = GetBossModeService();
    const auto& progress = service->ProgressionSubService();
    return std::ranges::any_of(service->GetBossMissions(), [&](const auto& boss) {
        return !progress.IsLock(*boss) && !progress.IsMaxLevel(*boss) && condition(*boss);
    });
}

}  // namespace

// Whether there is a boss that can be fought.
class CheckIfBossFightIsAvailable : public IQuestCondition {
    DESCRIBED_CLASS(CheckIfBossFightIsAvailable, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override {
        return IsAnyBossOpen([](const BossMissionSO&) { return true; });
    }
};
DESCRIBE(CheckIfBossFightIsAvailable)

// Whether there is a boss with unfinished levels in its tier. Levels that were won for the quest itself count
// as unfinished.
class CheckIfBossIsAvailable : public IQuestCondition {
    DESCRIBED_CLASS(CheckIfBossIsAvailable, IQuestCondition)

public:
    bool CheckCondition(const QuestSO& quest) const override {
        const bool isForBosses = quest.GoalID == ActivityService::BossLevelGoalId;
        const int done = isForBosses ? quest.GetProgression() - quest.GoalAmount : 0;
        return IsAnyBossOpen([=](const BossMissionSO& boss) {
            const auto& progress = GetBossModeService()->ProgressionSubService();
            return progress.GetCurrentLevel(boss) <=
                   progress.GetBossInfo(boss).NbLevelsPerHardcoreMode + done;
        });
    }
};
DESCRIBE(CheckIfBossIsAvailable)

}  // namespace ombrik
