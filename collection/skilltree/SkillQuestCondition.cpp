#include "collection/skilltree/SkillTreeManager.h"
#include "platform/data/Describe.h"
#include "progression/quests/QuestParts.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

// Whether enough skills are left to complete the quest. Skills that it has counted already are added.
class CheckForAvailableSkillsCount : public IQuestCondition {
    DESCRIBED_CLASS(CheckForAvailableSkillsCount, IQuestCondition)

public:
    bool CheckCondition(const QuestSO& quest) const override {
        const auto tree = SkillTreeManager::Instance();  // null while the lobby is being loaded
        return !tree || tree->GetLockedSkillsCount() + quest.GetProgression() >= _skillsCount;
    }

private:
    int _skillsCount = 0;
};
DESCRIBE(CheckForAvailableSkillsCount, _skillsCount)

}  // namespace ombrik
