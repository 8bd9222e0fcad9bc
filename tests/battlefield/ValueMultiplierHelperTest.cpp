/*
 * Checks how a multiplier fed by several sources combines them, lets timed ones run out and
 * decides whether a source's second value replaces its first. Sources are told apart by key, here
 * the addresses of two constants or a named tag, and a helper with no source left reads 1. Time
 * moves only through Wait, which steps the engine that the fixture resets around each test.
 */
#include "battlefield/units/ValueMultiplierHelper.h"

#include <gtest/gtest.h>

#include "platform/scene/Engine.h"

namespace ombrik {
namespace {

using enum OverwriteInstructions;

class ValueMultiplierHelperTest : public testing::Test {
protected:
    ValueMultiplierHelperTest() { Engine::Reset(); }
    ~ValueMultiplierHelperTest() override { Engine::Reset(); }
    static void Wait(double seconds) {
        for (int i = 0; i < 10; ++i) Engine::Step(seconds / 10);
    }
    static inline const int One = 1, Other = 2;
};

TEST_F(ValueMultiplierHelperTest, CombinesWhatItsSourcesSay) {
    const struct {
        EvaluationType Type;
        float Both;
    } cases[] = {
        {EvaluationType::Multiplicative, 0.4f}, {EvaluationType::Max, 0.8f}, {EvaluationType::Min, 0.5f}};
    for (const auto& [type, both] : cases) {
        ValueMultiplierHelper value(type);
        value.AddMultiplier(&One, 0.5f, AlwaysOverwrite);
        value.AddMultiplier(&Other, 0.8f, AlwaysOverwrite);
        EXPECT_FLOAT_EQ(value.Multiplier(), both);
        value.RemoveMultiplier(&One);
        value.RemoveMultiplier(&Other);
        EXPECT_EQ(value.Multiplier(), 1);
    }
}

TEST_F(ValueMultiplierHelperTest, TheLongerFreezeWins) {
    ValueMultiplierHelper value(EvaluationType::Min);
    const auto freeze = [&](float seconds) {
        value.AddMultiplier(ValueMultiplierHelper::GetOrCreateTag("Freeze"), 0, OverwriteIfLongerTimer,
                            seconds);
    };
    // The first freeze ends at 2. At 1 it has 1 left, so 0.5 changes nothing and 1.8 is still
    // frozen. With 0.2 left, 1.5 wins and moves the end to 3.3: frozen at 3.1, free at 3.5.
    freeze(2);
    Wait(1);
    freeze(0.5f);
    Wait(0.8);
    EXPECT_EQ(value.Multiplier(), 0);
    freeze(1.5);  // less than the first, and more than its rest
    Wait(1.3);
    EXPECT_EQ(value.Multiplier(), 0);
    Wait(0.4);
    EXPECT_EQ(value.Multiplier(), 1);
}

TEST_F(ValueMultiplierHelperTest, KeepsOrReplacesAsItIsTold) {
    // The source already holds 2 in each case, so a result of 2 beside another new value means
    // that the new one was turned down.
    const struct {
        OverwriteInstructions Instructions;
        float New, Result;
    } cases[] = {{DoNotOverwrite, 3, 2},
                 {OverwriteIfHigherMultiplier, 2, 2},
                 {OverwriteIfHigherMultiplier, 3, 3},
                 {OverwriteIfLowerMultiplier, 3, 2},
                 {OverwriteIfLowerMultiplier, 1.5f, 1.5f},
                 {AlwaysOverwrite, 1, 1}};
    for (const auto& [instructions, next, result] : cases) {
        ValueMultiplierHelper value(EvaluationType::Multiplicative);
        value.AddMultiplier(&One, 2, AlwaysOverwrite);
        value.AddMultiplier(&One, next, instructions);
        EXPECT_EQ(value.Multiplier(), result);
    }
}

}  // namespace
}  // namespace ombrik
