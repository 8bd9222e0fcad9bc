/*
 * Runs sequences of actions written as JSON and checks what they leave on the blackboard, how long
 * they take and what they log. Seconds steps the engine until a sequence reports its end, after
 * which Float and Int read the outputs. The blackboard lasts for a whole test, so later sequences
 * build on the values of earlier ones and their order matters.
 */
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/triggers/Trigger.h"
#include "battlefield/stage/GameStateManager.h"
#include "framework/sequences/SequenceService.h"
#include "platform/core/Clock.h"
#include "tests/actions/ActionTesting.h"

namespace ombrik {

namespace {

class ActionsTest : public ActionTest {
protected:
    // Runs the actions to their end, with a frame time that is no multiple of the logic's, and returns how
    // long they took.
    double Seconds(const std::string& actions) {
        bool isOver = false;
        const double start = Clock::Time();
        ombrik::Run(
            std::make_shared<ActionSequenceRunner>(Read(actions), Context(), "test", [&] { isOver = true; }));
        // At most 1000 frames, which is 20 seconds of game time. A sequence that hangs thus fails
        // the test with its text instead of blocking it.
        for (int i = 0; i < 1000 && !isOver; ++i) Engine::Step(0.02);
        EXPECT_TRUE(isOver) << actions;
        return Clock::Time() - start;
    }
    float Float(const char* key) const { return parameters->GetParameter(FloatParameter(key)); }
    int Int(const char* key) const { return parameters->GetParameter(IntParameter(key)); }
    bool Check(const std::string& condition) {
        // The condition is read as a field of a skill, as it stands in content, and asked once
        // without running a sequence.
        const auto data = ReadJson<SkillData>(R"({"Condition": )" + condition + "}").Condition;
        return data->Create(Context())->CheckOnce();
    }
};

// Adds 1 to "count".
const std::string Count =
    R"({"$type": "IntOperationData", "Operation": "ADDITION", "ModifierInput": 1, "ValueOutput": "count"})";

}  // namespace

// The cases run in their order and share "out". A quarter of the way from 10 to 20 is 12.5, while
// a share of 3 stops at 20. When the bounds of a clamp are reversed, the minimum wins: 3 between 5
// and 1 gives 5. The case that sets only what is not initialized has to follow another one, since
// it expects the 3 that is already there.
TEST_F(ActionsTest, ComputeValues) {
    const struct {
        const char* Action;
        float Result;
    } cases[] = {
        {R"("LerpActionData", "FromInput": 10, "ToInput": 20, "DeltaInput": "quarter", "LerpOutput": "out")",
         12.5f},
        {R"("LerpActionData", "FromInput": 10, "ToInput": 20, "DeltaInput": "three", "LerpOutput": "out")",
         20},
        {R"("ClampActionData", "MinInput": 5, "MaxInput": 1, "toClampInput": "three", "ClampOutput": "out")",
         5},
        {R"("FloatOperationData", "Operation": "MAX", "UseOutputAsOriginalValue": false, "OriginalValue": 2,
            "ModifierInput": "$three", "ValueOutput": "out")",
         3},
        {R"("FloatOperationData", "Operation": "SET_WHEN_NOT_INITIALIZED", "ModifierInput": 9, "ValueOutput": "out")",
         3},
        {R"("GetRandomValueActionData", "MinInput": 4, "MaxInput": 4, "ValueOutput": "out")", 4},
    };
    parameters->SetParameter(FloatParameter("quarter"), 0.25f);
    parameters->SetParameter(FloatParameter("three"), 3);
    for (const auto& [action, result] : cases) {
        Seconds(std::string(R"([{"$type": )") + action + "}]");
        EXPECT_FLOAT_EQ(Float("out"), result) << action;
    }
    // The fraction is lost: 2.5 becomes 2 and not 3.
    parameters->SetParameter(FloatParameter("half"), 2.5f);
    Seconds(R"([{"$type": "FloatToIntAction", "Input": "half", "Output": "int"}])");
    EXPECT_EQ(Int("int"), 2);
    parameters->SetParameter(FloatParameter("half"), 1e30f);
    Seconds(R"([{"$type": "FloatToIntAction", "Input": "half", "Output": "int"}])");
    // 1e30 fits no integer, so the output keeps the 2 of the conversion before, and the log has to
    // tell of it.
    EXPECT_EQ(Int("int"), 2);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "integer") || log.Contains(LogLevel::Exception, "integer"));
}

TEST_F(ActionsTest, RepeatAndWaitInLogicSteps) {
    // The tolerance is a little more than two of the frames of 0.02 seconds, as the wait ends at a
    // logic step and is noticed at a frame.
    EXPECT_NEAR(Seconds(R"([{"$type": "WaitActionData", "Duration": 1}])"), 1, 0.045);
    EXPECT_NEAR(Seconds(R"([{"$type": "RepeatActionData", "Actions": [)" + Count +
                        R"(], "RepeatCount": 3, "RepeatDelay": 0.5, "WaitDurationOutput": "waited"}])"),
                1, 0.1);
    // Three passes have two pauses between them, so 2 times 0.5 gives the 1 second that is waited.
    EXPECT_EQ(Int("count"), 3);
    EXPECT_FLOAT_EQ(Float("waited"), 1);
    Seconds(R"([{"$type": "RepeatActionData", "Actions": [)" + Count +
            R"(], "RepeatCount": 0, "RepeatDelay": 0.5, "WaitDurationOutput": "waited"}])");
    // Without a pass the count stays at 3, but the duration is still computed as passes less one
    // times the delay: -1 times 0.5 is -0.5.
    EXPECT_EQ(Int("count"), 3);
    EXPECT_FLOAT_EQ(Float("waited"), -0.5f);

    // 5 instead of 4, since a pass is always finished.
    Seconds(R"([{"$type": "WhileActionData", "WaitDurationOutput": "waited", "Condition":
                {"$type": "IntParameterComparisonData", "ComparisonOperator": "SUPERIOR_OR_EQUAL", "Parameter": "count", "Value": 4},
                "Actions": [)" +
            Count + ", " + Count + "]}]");
    // The condition ends the loop when it becomes true. The count of 3 is below 4, so a pass
    // begins; its two additions lead to 5, and the next check stops.
    EXPECT_EQ(Int("count"), 5);
}

// The condition that is true adds 1 and the random choice another 1. If the branch of weight 0
// were chosen, its wait of 100 seconds would exceed the 20 that Seconds allows, and the test would
// fail.
TEST_F(ActionsTest, ChooseAmongTheirBranches) {
    Seconds(
        R"([{"$type": "ConditionalActionData", "Condition": {"$type": "AlwaysTrueData"}, "ActionsOnTrue": [)" +
        Count +
        R"(]}, {"$type": "RandomActionData", "PossibleActions": [
                {"Weight": 0, "Actions": [{"$type": "WaitActionData", "Duration": 100}]}, {"Weight": 2, "Actions": [)" +
        Count + "]}]}]");
    EXPECT_EQ(Int("count"), 2);
}

TEST_F(ActionsTest, GoOnAfterThoseThatFailAndThoseThatCannotEvenBeMade) {
    Seconds(
        R"([{"$type": "AttackActionData"}, {"$type": "StunData"}, {"$type": "ClearListData", "TargetList": "unset"}, )" +
        Count + "]");
    // The addition stands last, so a count of 1 proves that the sequence went on past all three
    // failures.
    EXPECT_EQ(Int("count"), 1);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error: test/AttackActionData."));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error: test/Action - Stun.\nit names no target"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error: test/Action - ClearList."));
}

TEST_F(ActionsTest, HoldUpNobodyWhenTheirConditionFails) {
    // As soon as there are thresholds, this condition fails: there is no such unit.
    const std::string isHurt =
        R"({"$type": "HasReachedNewHealthThresholdData", "Target": "absentee", "HealthThresholds": "$thresholds"})";
    // Counts the ends of both sequences. They outlive the loop that starts them, so the counter is
    // declared outside it.
    int ended = 0;
    for (const std::string kind : {"WaitUntilData", "WhileActionData"}) {
        const auto actions = Read(R"([{"$type": ")" + kind + R"(", "Condition": )" + isHurt + "}]");
        // The kind also names the sequence, which is how the messages in the log can be told apart
        // below.
        ombrik::Run(std::make_shared<ActionSequenceRunner>(actions, Context(), kind, [&] { ++ended; }));
    }
    // Set only after both sequences have started, so they are already waiting when their condition
    // begins to fail.
    parameters->SetParameter(DoubleArrayParameter("thresholds"), {0.5, 0.25});
    // Passes the time in which they fail, and shows that a sequence beside them still takes its
    // normal second.
    EXPECT_NEAR(Seconds(R"([{"$type": "WaitActionData", "Duration": 1}])"), 1, 0.045);
    EXPECT_EQ(ended, 2);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error: WaitUntilData/Action - WaitUntil."));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Error: WhileActionData/Action - while."));
}

TEST_F(ActionsTest, AskConditions) {
    // This is also the performer's share of health, 50 of 100, so the threshold case compares
    // equal values. Other cases use names that are never set: they fix what a condition answers
    // for a missing cooldown, target or bool.
    parameters->SetParameter(FloatParameter("half"), 0.5f);
    const std::pair<const char*, bool> cases[] = {
        {R"({"$type": "AndGroupConditionData", "Conditions": []})", true},
        {R"({"$type": "OrGroupConditionData", "Conditions": []})", false},
        {R"({"$type": "NotData", "ConditionData": {"$type": "AlwaysTrueData"}})", false},
        {R"({"$type": "OrGroupConditionData", "Conditions": [{"$type": "NotData", "ConditionData":
            {"$type": "AlwaysTrueData"}}, {"$type": "AlwaysTrueData"}]})",
         true},
        {R"({"$type": "HasCooldownData", "CooldownInput": "unset"})", true},
        {R"({"$type": "IsParameterSetData", "Parameter": "half"})", true},
        {R"({"$type": "HealthThresholdData", "Comparison": "EQUAL", "Threshold": "half"})", true},
        {R"({"$type": "IsTargetAllyData", "Targets": ["nobody"]})", true},
        {R"({"$type": "BoolParameterComparisonData", "ComparisonOperator": "NOT_EQUAL", "Parameter": "no", "Value": true})",
         true},
        {R"({"$type": "StartingCooldownData", "StartingCooldown": 1})", false},
    };
    for (const auto& [condition, isTrue] : cases) EXPECT_EQ(Check(condition), isTrue) << condition;
}

TEST_F(ActionsTest, ReactAsOftenAsTheyMay) {
    const auto react = [&](int limit) {
        return R"([{"$type": "ActionsOnTriggerData", "MaxNumberOfExecutions": )" + std::to_string(limit) +
               R"(, "Trigger": {"$type": "RepeatTriggerData", "Trigger": {"$type": "AfterXSecondsTriggerData", "Duration": 0.5}},
               "Actions": [)" +
               Count + "]}]";
    };
    // The action hooks its trigger and ends without waiting for it, so the sequence is over long
    // before the first 0.5 seconds have passed.
    EXPECT_LT(Seconds(react(2)), 0.1);
    EXPECT_TRUE(performer.HasTriggers());
    // Three seconds leave time for about six firings, but the limit of 2 stops the count and takes
    // the trigger off the performer.
    for (int i = 0; i < 30; ++i) Engine::Step(0.1);
    EXPECT_EQ(Int("count"), 2);
    EXPECT_FALSE(performer.HasTriggers());

    Seconds(react(-1));
    for (int i = 0; i < 30; ++i) Engine::Step(0.1);
    // A limit of -1 means no limit. The count begins at the 2 from before, so at least four more
    // firings are expected, fewer than three seconds allow for.
    EXPECT_GE(Int("count"), 6);
    // Without a limit the trigger would stay hooked beyond the end of the performer.
    performer.UnhookAllTriggers();
}

}  // namespace ombrik
