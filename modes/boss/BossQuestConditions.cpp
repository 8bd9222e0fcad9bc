#include <algorithm>

#include "modes/boss/BossModeService.h"
#include "platform/data/Describe.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestParts.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

namespace {

// Whether a boss can be fought of which that holds.
template <class Condition>
bool IsAnyBossOpen(Condition condition) {
    const auto service = GetBossModeService();
    const auto& progress = service->ProgressionSubService();
    return std::ranges::any_of(service->GetBossMissions(), [&](const auto& boss) {
        return !progress.IsLock(*boss) && !progress.IsMaxLevel(*boss) && condition(*boss);
    });
}

}  // namespace

// There is a boss to fight.
class CheckIfBossFightIsAvailable : public IQuestCondition {
    DESCRIBED_CLASS(CheckIfBossFightIsAvailable, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override {
        return IsAnyBossOpen([](const BossMissionSO&) { return true; });
    }
};
DESCRIBE(CheckIfBossFightIsAvailable)

// There is a boss whose tier isn't over. What a quest for boss levels has brought doesn't count against it.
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
