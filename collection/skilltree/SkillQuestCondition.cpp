#include "collection/skilltree/SkillTreeManager.h"
#include "platform/data/Describe.h"
#include "progression/quests/QuestParts.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

// There are as many skills left to buy as a quest asks for; those that it has counted are bought.
class CheckForAvailableSkillsCount : public IQuestCondition {
    DESCRIBED_CLASS(CheckForAvailableSkillsCount, IQuestCondition)

public:
    bool CheckCondition(const QuestSO& quest) const override {
        const auto tree = SkillTreeManager::Instance();  // not there while the lobby is made anew
        return !tree || tree->GetLockedSkillsCount() + quest.GetProgression() >= _skillsCount;
    }

private:
    int _skillsCount = 0;
};
DESCRIBE(CheckForAvailableSkillsCount, _skillsCount)

}  // namespace ombrik
