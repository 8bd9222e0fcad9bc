/*
 * Runs skill actions written as JSON against two dummies on a live battlefield and checks what
 * they leave behind. Do parses a list, runs it in the context of the ally and hands back the
 * runner. The ally's blackboard carries keys from one run to the next, so a later list can use
 * what an earlier one put out. Results show up as keys on that blackboard or in the state of the
 * units, such as health, stats or side. Effects that last are checked again after Wait, or after
 * Cleanup of the runner.
 */
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/units/TroopStatsModule.h"
#include "battlefield/units/TroopView.h"
#include "framework/sequences/SequenceService.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "tests/Battle.h"

namespace ombrik {

namespace {

// An ally who performs the actions, and an enemy with 100 health under "target".
class UnitActionsTest : public BattlefieldTest {
protected:
    // Both units exist by now, because members with initialisers are built before the body of the
    // constructor runs.
    UnitActionsTest() { Blackboard().SetParameter(TroopParameter("target"), target); }

    // Do passes the same container to the actions, so what a test sets here they can read, and
    // what they put out can be read here.
    ParametersContainer& Blackboard() { return *unit->AIModule->Parameters; }
    // Wraps the bare array as the Actions field of a SkillData, so that the JSON reader can build
    // the actions from their "$type". Most results are looked at straight after the call with no
    // step in between, so those actions have to finish inside Run. The runner is returned for
    // tests that need its Cleanup later.
    std::shared_ptr<ActionSequenceRunner> Do(const std::string& actions) {
        const auto list = ReadJson<SkillData>(R"({"Actions": )" + actions + "}").Actions;
        const LiveContext context{{unit->AIModule.get(), unit, unit->StatsModule.get()},
                                  unit->AIModule->Parameters};
        const auto runner = std::make_shared<ActionSequenceRunner>(list, context, "test");
        ombrik::Run(runner);
        return runner;
    }
    double Health() const { return target->HealthController->Health(); }
    double Damage() const { return unit->StatsModule->GetStatValue(StatNames::DAMAGE); }

    // The dummies stand at x 0 and x 1, and the distances and movements expected below are worked
    // out from these places.
    const Ref<TroopController> unit = ReleaseDummy(true, {0, 0, 0});
    const Ref<TroopController> target = ReleaseDummy(false, {1, 0, 0});
};

}  // namespace

// The added actions attack whoever was hit, once directly and once inside a repeat, and then add 1
// to "hits". One attack from outside must leave exactly 1: if attacks made by on-hit actions set
// off those actions again, the count would climb further or the run would not end.
TEST_F(UnitActionsTest, RunWhatHasBeenAddedToHits) {
    Blackboard().SetParameter(TroopParameter("me"), unit);
    const char* add =
        R"([{"$type": "ModifyOnHitActionsData", "Operation": "ADD", "TargetInput": "me", "OutputActions": "added",
        "Actions": [{"$type": "AttackActionData", "TargetInput": ["onHitTargets"]},
                    {"$type": "RepeatActionData", "RepeatCount": 1, "Actions": [{"$type": "AttackActionData", "TargetInput": ["onHitTargets"]}]},
                    {"$type": "IntOperationData", "Operation": "ADDITION", "ModifierInput": 1, "ValueOutput": "hits"}]}])";
    const char* attack = R"([{"$type": "AttackActionData", "TargetInput": "target"}])";
    const auto hits = [&] { return Blackboard().GetParameter(IntParameter("hits")); };
    Do(add);
    Do(attack);
    EXPECT_EQ(hits(), 1);
    // The first list stored what it added under "added", and "$added" hands that back as the
    // actions to remove. The next attack must then leave the count where it was.
    Do(R"([{"$type": "ModifyOnHitActionsData", "Operation": "REMOVE", "TargetInput": "me", "Actions": "$added"}])");
    Do(attack);
    EXPECT_EQ(hits(), 1);
}

// Two runs with two misspelt names could give four errors. ElementsAre accepts exactly two, in the
// order of the actions, so a name that was reported in the first run must stay quiet in the
// second.
TEST_F(UnitActionsTest, NameEachAnimationParameterThatIsMisspeltOnce) {
    LogCapture log;
    for (int i = 0; i < 2; ++i) {
        Do(R"([{"$type": "AnimatedActionData", "AnimationTrigger": "Atack"},
               {"$type": "AnimationSetBoolActionData", "BoolName": "Stuned", "BoolValue": true}])");
    }
    const auto tells = [](const char* name) {
        return testing::AllOf(testing::HasSubstr("assets/battle/troops/"),
                              testing::HasSubstr(std::string("; did you mean \"") + name + "\"?"));
    };
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::ElementsAre(tells("Attack"), tells("Stunned")));
}

// PercentAdd with an amount of 1 adds the whole value once more, hence twice the damage. The
// modifier is put out under "strong", and the removal finds it by that same key.
TEST_F(UnitActionsTest, ChangeStatsUntilTheyAreTakenBack) {
    const double before = Damage();
    Do(R"([{"$type": "SetStatModifierActionData", "Stat": "DAMAGE", "OnSelf": true, "StatAmountInput": 1,
            "StatModifierTypeInput": "PercentAdd", "StatModifierOutput": "strong"}])");
    EXPECT_NEAR(Damage(), 2 * before, 1e-3);
    Do(R"([{"$type": "RemoveStatModifierActionData", "Stat": "DAMAGE", "OnSelf": true, "StatModifierInput": "strong"}])");
    EXPECT_NEAR(Damage(), before, 1e-3);

    // Here the modifier comes and goes within a single list. MaxHealth is asked of the health
    // controller and HEALTH of the stats module, and the two must agree again afterwards.
    Do(R"([{"$type": "SetStatModifierActionData", "Stat": "HEALTH", "OnSelf": true, "StatAmountInput": 1,
            "StatModifierTypeInput": "PercentAdd", "StatModifierOutput": "healthy"},
           {"$type": "RemoveStatModifierActionData", "Stat": "HEALTH", "OnSelf": true, "StatModifierInput": "healthy"}])");
    EXPECT_DOUBLE_EQ(unit->HealthController->MaxHealth(), unit->StatsModule->GetStatValue(StatNames::HEALTH));
}

// A multiplier of 0 turns 10 damage into 0, so health stays at 100. RemoveOnCleanup ties the
// shield to its runner, which is why the runner is kept: after its Cleanup the same blow counts in
// full and leaves 90.
TEST_F(UnitActionsTest, ProtectOnlyWhileTheyAreInForce) {
    const auto shield = Do(R"([{"$type": "SetDamageReceivedMultiplierData", "Targets": "target", "Add": true,
                                "DamageMultiplier": 0, "RemoveOnCleanup": true}])");
    target->HealthController->DamageThis(10);
    EXPECT_EQ(Health(), 100);
    shield->Cleanup();
    target->HealthController->DamageThis(10);
    EXPECT_EQ(Health(), 90);
}

// Both effects start in the same run and last 1 second, so neither may cancel the other, and the
// wait of 1.1 goes just past the end of both.
TEST_F(UnitActionsTest, TakeUnitsAwayFromTheirSideForAWhile) {
    Do(R"([{"$type": "PossessData", "Targets": "target", "Duration": 1}, {"$type": "StunData", "Targets": "target", "StunDuration": 1}])");
    EXPECT_TRUE(target->IsAlly());
    EXPECT_FALSE(target->CanExecuteSkill());
    Wait(1.1);
    EXPECT_FALSE(target->IsAlly());
    EXPECT_TRUE(target->CanExecuteSkill());
}

// The thresholds are shares of the full 100 health, here 75, 50 and 25. The index counts from 0
// and is -1 as long as none has been reached.
TEST_F(UnitActionsTest, RememberTheLowestHealthThreshold) {
    const auto reached = [&](double health) {
        // IncrementHealth takes a change, so the wanted health becomes a difference: going from 10
        // to 90 adds 80.
        target->HealthController->IncrementHealth(health - Health());
        Do(R"([{"$type": "RefreshLowestHealthThresholdReachedData", "Target": "target", "HealthThresholds": [0.75, 0.5, 0.25],
                "IndexOutput": "index"}])");
        return Blackboard().GetParameter(IntParameter("index"));
    };
    // The order of the cases matters, because the lowest threshold is remembered between them.
    // Exactly 75 already counts as reached, 10 is below all three and gives 2, and healing back to
    // 90 must still give 2.
    for (const auto& [health, index] : {std::pair(80.0, -1), std::pair(75.0, 0), std::pair(50.0, 1),
                                        std::pair(10.0, 2), std::pair(90.0, 2)})
        EXPECT_EQ(reached(health), index) << health;
}

TEST_F(UnitActionsTest, ListTargetsAndKillTheWeak) {
    // Two additions and one removal leave a count of 1, so the list takes the same unit twice and
    // a removal drops a single entry. The execution at the end must spare the target, whose full
    // health is far above the share of 0.2.
    Do(R"([{"$type": "AddTargetToListData", "List": "list", "Target": "target", "Add": true},
           {"$type": "AddTargetToListData", "List": "list", "Target": "target", "Add": true},
           {"$type": "AddTargetToListData", "List": "list", "Target": "target", "Add": false},
           {"$type": "GetListCountActionData", "TargetList": "list", "CountOutput": "count"},
           {"$type": "ExecuteActionData", "Target": ["list"], "Threshold": 0.2}])");
    EXPECT_EQ(Blackboard().GetParameter(IntParameter("count")), 1);
    const auto gone = ReleaseDummy(false, {2, 0, 0});
    Blackboard().SetParameter(TroopListParameter("some"), std::make_shared<TroopList::element_type>(
                                                              TroopList::element_type{gone, target}));
    // The unit is destroyed after it was put in the list, so the loop meets a reference to
    // something gone. It has to pass over it, which makes "reached" 1 and not 2.
    DestroyNow(gone->Owner());
    Do(R"([{"$type": "ForeachTargetData", "Targets": "some", "IteratingTarget": "each", "Actions": [
            {"$type": "IntOperationData", "Operation": "ADDITION", "ModifierInput": 1, "ValueOutput": "reached"}]}])");
    EXPECT_EQ(Blackboard().GetParameter(IntParameter("reached")), 1) << "who is left of them";
    EXPECT_TRUE(target->IsAlive());
    // This leaves 15 of 100, a share of 0.15 and so below 0.2. The target is still in "list" from
    // the first run.
    target->HealthController->IncrementHealth(-85);
    Do(R"([{"$type": "ExecuteActionData", "Target": ["list"], "Threshold": 0.2}])");
    EXPECT_FALSE(target->IsAlive());
}

TEST_F(UnitActionsTest, MoveUnitsByForceAndThrowThemOffTheField) {
    Blackboard().SetParameter(TroopParameter("me"), unit);
    // UseDurationAsSpeed makes the 4 a speed, so an offset of 2 takes 2 / 4 = 0.5 seconds, which
    // is put out as "seconds". After 0.6 seconds the target has gone from x 1 to x 3.
    Do(R"([{"$type": "ForceMovementData", "Targets": "target", "Offset": [2, 0, 0], "Duration": 4, "UseDurationAsSpeed": true,
            "Trajectory": {"data": {"$type": "LerpTrajectoryData"}}, "DurationOutput": "seconds"}])");
    EXPECT_FLOAT_EQ(Blackboard().GetParameter(FloatParameter("seconds")), 0.5f);
    Wait(0.6);
    EXPECT_NEAR(target->Owner()->Position().X, 3, 0.01);

    // Nothing happens to the target as long as the thrower has no "hand".
    const char* throwing =
        R"([{"$type": "YeetActionData", "YeetObjectId": "hand", "TargetInput": "target", "YeetDuration": 0.5,
                                "ForceInput": 20, "DirectionInput": [1, 0, 0]}])";
    Do(throwing);
    EXPECT_TRUE(target->IsTargetable());
    const auto hand = Instantiate(Assets::Load<SceneObject>("battle/effects/Puff"));
    hand->SetRotation(Quaternion::FromEuler({0, 0, 30}));  // an animation does this, but only with a display
    // The name of the entry must equal YeetObjectId, otherwise the throw does nothing, as in the
    // first attempt.
    unit->View->ReferencedObjects.push_back({"hand", hand});
    target->KillValue = 5;
    // The coins are compared before any time passes, so the kill value is due when the throw
    // begins and not when the target vanishes.
    const int coins = GameWorldStatsManager::Instance()->Coins();
    Do(throwing);
    EXPECT_EQ(GameWorldStatsManager::Instance()->Coins(), coins + 5);
    EXPECT_FALSE(target->IsTargetable());
    // The push above left the target at x 3, so the throw begins by bringing it over to the
    // thrower at x 0.
    EXPECT_NEAR(target->Owner()->Position().X, unit->Owner()->Position().X, 0.01);
    Wait(1);
    EXPECT_FALSE(target);
}

// The kinds of actions that no unit uses, with the value that each leaves under "out".
TEST_F(UnitActionsTest, ComputePlacesListsAndAnswers) {
    Blackboard().SetParameter(AGenericParameter<std::vector<double>>("steps"), {0.75, 0.5});
    Blackboard().SetParameter(AGenericParameter<std::vector<int>>("counts"), {4, 5});
    // Wraps a condition, given as its quoted type and fields, in an action that sets "out" to 1 if
    // it holds. Otherwise "out" keeps the 0 it gets before each case, so an expected 1 means true
    // and 0 means false.
    const auto when = [](const std::string& condition) {
        return R"({"$type": "ConditionalActionData", "Condition": {"$type": )" + condition +
               R"(}, "ActionsOnTrue": [{"$type": "FloatOperationData", "Operation": "SET", "ModifierInput": 1, "ValueOutput": "out"}]})";
    };
    const std::string copy =
        R"({"$type": "CopyTargetsData", "TargetInput": "target", "TargetOutput": ["copied"]},
           {"$type": "TroopListOperationData", "ModifierInput": "copied", "ValueOutput": "list"}, )";
    // The cases compare floats, so the integer count needs a conversion on its way to "out".
    const std::string toOut =
        R"({"$type": "GetListCountActionData", "TargetList": "list", "CountOutput": "count"},
           {"$type": "IntToFloatAction", "Input": "count", "Output": "out"})";
    // The cases share one blackboard and their order matters. The group takes element 1 of
    // "steps", counted from 0, and leaves "step" at 0.5 * 3 = 1.5. The conversions then set "step"
    // to 5, from element 1 of "counts", and the later comparison with 4 holds only because of
    // that.
    const std::pair<std::string, float> cases[] = {
        {copy + toOut, 1},
        {copy + R"({"$type": "ClearListData", "TargetList": "list"}, )" + toOut, 0},
        // The enemy's way to the left edge.
        {R"({"$type": "GetKillDistanceData", "Target": "target", "XOffset": -1, "DistanceOutput": "out"})",
         5},
        {R"({"$type": "ActionGroupData", "Name": "group", "Actions": [
              {"$type": "DoubleExtractArrayElementData", "ArrayInput": "steps", "ElementIndexInput": 1, "ElementOutput": "step"},
              {"$type": "DoubleOperationData", "Operation": "MULTIPLICATION", "ModifierInput": 3, "ValueOutput": "step"},
              {"$type": "DoubleToFloatAction", "Input": "step", "Output": "out"}]})",
         1.5f},
        {R"({"$type": "IntExtractArrayElementData", "ArrayInput": "counts", "ElementIndexInput": 1, "ElementOutput": "number"},
            {"$type": "IntToDoubleAction", "Input": "number", "Output": "step"},
            {"$type": "DoubleToIntAction", "Input": "step", "Output": "number"},
            {"$type": "IntToFloatAction", "Input": "number", "Output": "out"})",
         5},
        {when(
             R"("DistanceComparisonData", "ComparisonOperator": "INFERIOR", "ToCompare": 1.1, "TargetA": "target", "TargetB": "me")"),
         1},
        {when(
             R"("FloatParameterComparisonData", "ComparisonOperator": "EQUAL", "Parameter": "out", "Value": 0)"),
         1},
        {when(
             R"("DoubleParameterComparisonData", "ComparisonOperator": "SUPERIOR", "Parameter": "step", "Value": 4)"),
         1},
        {when(R"("IsTargetABossData", "TargetOutput": "target")"), 0},
        {when(R"("IsTargetAStructureData", "TargetOutput": "target")"), 0},
    };
    // "me" stands at x 0 and the target at x 1, so their distance of 1 is below the 1.1 of the
    // comparison.
    Blackboard().SetParameter(TroopParameter("me"), unit);
    for (const auto& [actions, result] : cases) {
        // Without this reset a condition that fails would show the result of the case before it.
        // The case that compares "out" with 0 needs it too.
        Blackboard().SetParameter(FloatParameter("out"), 0);
        Do("[" + actions + "]");
        EXPECT_FLOAT_EQ(Blackboard().GetParameter(FloatParameter("out")), result) << actions;
    }
    EXPECT_FALSE(log.Contains(LogLevel::Error, ""));
}

}  // namespace ombrik
