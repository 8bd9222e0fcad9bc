/*
 * Points the player at one affordable skill after another and reports the bought ones in a single
 * funnel event. Each turn searches the rows anew from index 0 upwards, because a purchase can
 * change both the current node and what the player can pay. The event is sent however the loop
 * ends, even with an empty list.
 */
#include <string>

#include "collection/skilltree/SkillTreeViewController.h"
#include "framework/screens/MainMenuScreen.h"
#include "platform/data/Describe.h"
#include "platform/data/Split.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Pointing.h"

namespace ombrik::FTUE {

// Makes the player buy skills, one after the other, as long as he can pay.
class LoopThroughSkillTreeNodes : public APointingStep {
    DESCRIBED_CLASS(LoopThroughSkillTreeNodes, APointingStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        system->UI()->HideFinger();
        co_await wait::EndOfFrame();
        const auto tree = GetMainMenuSubScreen<SkillTreeViewController>();
        std::string bought;
        while (tree) {
            ++_currentSkillCount;
            const auto node = NextNode(*tree);
            if (!node) break;
            // Waits until the tree has almost stopped scrolling, so that the button doesn't slide
            // away from the finger.
            co_await wait::Until([=] { return !tree || tree->ScrollRect()->Velocity().Length() <= 0.3f; });
            const auto skill = node->SkillEntry().Skill;  // null for a step of the tree
            auto result = Press::Done;
            co_await PointAndWait(system, node->Button(), Look(), &result);
            // Steps of the tree without a skill are pressed like the others but leave no name in
            // the list.
            if (result == Press::Done && skill) AddToList(bought, NameOf(skill->ThisSkillID));
            co_await wait::EndOfFrame();
            // Counts turns, not purchases: with a limit of 2 the loop ends after the second press,
            // even if one of them bought no skill.
            if (_maxSkillCount >= 0 && _currentSkillCount >= _maxSkillCount) break;
        }
        FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), "skill_upgraded",
                                   Json::Members{{"talent_id", bought}});
    }

private:
    static Ref<SkillButtonController> NextNode(const SkillTreeViewController& tree) {
        for (int index = 0; index < SkillTreeManager::Instance()->RowCount(); ++index) {
            const auto row = tree.RowAt(index);  // only visible nodes have a row
            if (!row) continue;
            for (const auto& node : row->Owner()->GetComponentsInChildren<SkillButtonController>()) {
                if (node->ButtonStatus() == SkillButtonController::Status::Current && node->CanAfford())
                    return node;
            }
        }
        return nullptr;
    }

    int _maxSkillCount = -1;  // negative: no limit
    int _currentSkillCount = 0;
};
DESCRIBE(LoopThroughSkillTreeNodes, _maxSkillCount)

}  // namespace ombrik::FTUE
