/*
 * Runs skills made from JSON and checks when they may be used again and what remains of them. Two
 * helpers make this visible: a targeting that counts its searches and answers from the parameter
 * "isThere", and an action that adds 1 to a number and takes it back on cleanup. The sum therefore
 * tells how many actions have run and haven't been undone.
 */
#include "battlefield/actions/skills/Skill.h"

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "tests/actions/ActionTesting.h"

namespace ombrik {

DESCRIBE(Performer)

// A targeting that finds something only when the test says so.
class FindsWhenTold : public ITargeting {
    DESCRIBED_CLASS(FindsWhenTold, ITargeting)

public:
    // Counts searches that find nothing too. The counter is static, so the fixture sets it back
    // for each test.
    bool TryFindTarget(ITargetingSource&, ParametersContainer& parameters) const override {
        ++Searches;
        return parameters.GetParameter(BoolParameter("isThere"));
    }
    static inline int Searches = 0;
};
DESCRIBE(FindsWhenTold)

// An action that lasts a second, and adds 1 while it runs.
class AddOneData : public AActionData {
    AUTHORED_CLASS(AddOneData, AActionData)
    IntParameter Sum;
    bool Fails = false;
};
class AddOne : public AAction<AddOneData> {
    using Live::Live;
    // The undo is registered before the failure is thrown, so a failed action can still take back
    // its 1.
    Task<> Execute() override {
        Set(_data->Sum, Get(_data->Sum) + 1);
        OnCleanup([this] { Set(_data->Sum, Get(_data->Sum) - 1); });
        if (_data->Fails) throw Error("broken");
        return Wait(1);
    }
};
ACTION_CLASS(AddOne, "AddOne", AddOneData, Sum, Fails)

namespace {

class SkillTest : public ActionTest {
protected:
    SkillTest() {
        // The stat is the share taken off: 5 * (1 - 0.2) = 4 s remain.
        performer.AllStats.Add(StatNames::COOLDOWN, Stat(0.2));
        parameters->SetParameter(FloatParameter("cooldown"), 5);
        parameters->SetParameter(BoolParameter("isThere"), true);
        FindsWhenTold::Searches = 0;
    }
    std::shared_ptr<Skill> NewSkill(const char* json) {
        // The skill is given the data itself, so `datas` keeps it until the test ends, at an
        // address that doesn't change when the vector grows.
        return std::make_shared<Skill>(
            *datas.emplace_back(std::make_unique<SkillData>(ReadJson<SkillData>(json))),
            SkillReferences{"Tester", {&performer, nullptr, &performer}, &performer}, parameters);
    }
    std::vector<std::unique_ptr<SkillData>> datas;
    int Sum() const { return parameters->GetParameter(IntParameter("sum")); }
};

}  // namespace

TEST_F(SkillTest, RestsAfterItsUseForWhatTheStatLeavesOfTheCooldown) {
    const auto skill = NewSkill(
        R"({"Name": "Hit", "Cooldown": "cooldown", "Targeting": {"$type": "FindsWhenTold"},
            "Actions": [{"$type": "AddOneData", "Sum": "sum"}]})");
    int completed = 0;
    const auto connection = skill->OnComplete.Add([&] { ++completed; });
    ASSERT_TRUE(skill->TryExecute());
    ASSERT_TRUE(StepUntil([&] { return completed == 1; }));
    const double end = Clock::Time();
    // The normal end doesn't undo the action; its 1 stays.
    EXPECT_EQ(Sum(), 1);
    while (Clock::Time() < end + 3.9) {
        EXPECT_FALSE(skill->CanExecute());
        Engine::Step(0.1);
    }
    // CanExecute was asked in every step of the rest, so it refuses before it searches.
    EXPECT_EQ(FindsWhenTold::Searches, 1);  // no search while the skill runs
    Engine::Step(0.2);
    EXPECT_TRUE(skill->CanExecute());

    // The share is held between 0 and 1: 1.5 leaves no cooldown instead of a negative one, and
    // -0.5 leaves the full 5 instead of 7.5.
    for (const auto& [stat, cooldown] : {std::pair(1.5, 0.0f), std::pair(-0.5, 5.0f)}) {
        performer.AllStats.SetBaseStat(StatNames::COOLDOWN, stat);
        EXPECT_FLOAT_EQ(skill->MaxCooldown(), cooldown);
    }
}

TEST_F(SkillTest, UndoesWhatACancelledUseHasDone) {
    const auto skill = NewSkill(
        R"({"Name": "Thrice", "Actions": [{"$type": "AddOneData", "Sum": "sum"},
            {"$type": "AddOneData", "Sum": "sum", "Fails": true}, {"$type": "AddOneData", "Sum": "sum"}]})");
    int completed = 0;
    const auto connection = skill->OnComplete.Add([&] { ++completed; });
    // Cancelling before the first use must do no harm and not count as a completion.
    skill->Cancel();
    EXPECT_TRUE(skill->TryExecute());
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "Skill [Thrice] from [Tester] has no targeting."));
    for (int i = 0; i < 20; ++i) Engine::Step(0.1);
    // The second action's failure neither stops the third nor takes back its own 1.
    EXPECT_EQ(Sum(), 3);
    skill->Cancel();
    Engine::Step(0.1);
    // All three are undone, the failed one included.
    EXPECT_EQ(Sum(), 0);
    EXPECT_EQ(completed, 1);
}

}  // namespace ombrik
