/*
 * Runs actions in the form that authored content has, with the player as their source and a gear
 * on the board as their target. Do reads the JSON, starts a sequence and steps a frame; the
 * blackboard is shared by all calls, so one sequence can undo or follow what another has done.
 * Gears and troops are real, but the release of a troop is only reported by hand.
 */
#include "actions/perks/PlayerReference.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/Skill.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "platform/content/Assets.h"
#include "platform/data/JsonReader.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "tests/Board.h"

namespace ombrik {

namespace {

// The player performs the actions, like those of a run's perks, on a gear that releases cavemen.
class GearActionsTest : public BoardTest {
protected:
    // The base class has already loaded the board, so the gear can be placed and put on the
    // blackboard, where the actions find it as "gear".
    GearActionsTest() {
        Place("Caveman");
        parameters->SetParameter(GearControllerParameter("gear"), GearAt(0, 0));
    }
    void Do(const std::string& actions) {
        SkillData list;
        // Unknown names are refused, so a misspelt field fails the test instead of being ignored.
        JsonReader({.RefuseUnknown = true, .Authored = true})
            .Read(list, Json::Parse(R"({"actions": )" + actions + "}"));
        ombrik::Run(std::make_shared<ActionSequenceRunner>(
            list.Actions, LiveContext{player.References(), parameters}, "test"));
        // A single frame: Wait steps while the time passed is below 0.02 less 0.01, and one step
        // of a sixtieth is already beyond that.
        Wait(0.02);
    }
    // Makes a troop directly, without the gear, so no gear counts as its origin until a test
    // raises the event.
    static Ref<TroopController> Release() {
        return Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None, {});
    }

    PlayerReference player;
    const std::shared_ptr<ParametersContainer> parameters = std::make_shared<ParametersContainer>();
};

}  // namespace

TEST_F(GearActionsTest, ChangeTheStatsOfAGear) {
    // Read before the change, so the test does not depend on the luck that the gear has by itself.
    const int luck = GearAt(0, 0)->Luck();
    Do(R"([{"SetGearStatModifier": {"stat": "LUCK", "statAmountInput": 5, "statModifierOutput": "charm", "targetInput": "gear"}}])");
    EXPECT_EQ(GearAt(0, 0)->Luck(), luck + 5);
    // The modifier is found through "charm", which the sequence before has left on the blackboard.
    Do(R"([{"RemoveGearStatModifier": {"stat": "LUCK", "statModifierInput": "charm", "targetInput": "gear"}}])");
    EXPECT_EQ(GearAt(0, 0)->Luck(), luck);
    EXPECT_EQ(player.Power(), GetGearService()->GetTotalPower());
    EXPECT_EQ(player.Health(), GameWorldStatsManager::Instance()->CurrentHealth());
}

TEST_F(GearActionsTest, FollowWhatAGearReleases) {
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // Both triggers are bound to the gear and count separately, births in "born" and deaths in
    // "dead".
    Do(R"([{"ActionsOnTrigger": {"trigger": {"TargetTroopSpawnsTrigger": {"gearInput": "gear", "troopOutput": "released"}},
            "actions": [{"IntOperation": {"modifierInput": 1, "valueOutput": "born"}}]}},
           {"ActionsOnTrigger": {"trigger": {"TroopsDeathTrigger": {"gearInput": "gear", "troopOutput": "fallen"}},
            "actions": [{"IntOperation": {"modifierInput": 1, "valueOutput": "dead"}}]}}])");
    const auto own = Release(), other = Release();
    // Only this troop is reported as released by the gear; the other is of the same kind and side
    // but has no link to it.
    GearAt(0, 0).As<GearTroopSpawnerController>()->CharacterSpawned.Raise(*own);
    EXPECT_EQ(parameters->GetParameter(TroopParameter("released")), own);
    // The stranger dies first. If the trigger reacted to any death, "dead" would be 2 and not 1.
    for (const auto& troop : {other, own}) troop->HealthController->KillThis();
    Wait(0.3);
    EXPECT_EQ(parameters->GetParameter(IntParameter("born")), 1);
    EXPECT_EQ(parameters->GetParameter(IntParameter("dead")), 1);
}

}  // namespace ombrik
