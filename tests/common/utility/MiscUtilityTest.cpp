/*
 * Checks rounding, interpolation, formulas, text distance, checksums, fitting into a box and the
 * display of times. Most tests walk through a table of inputs and expected results, and the
 * fitting test builds real objects and measures their bounds. The expected values pin down ties,
 * limits and bad input, so a change in rounding or precision shows up here.
 */
#include "common/utility/MiscUtility.h"

#include <gmock/gmock.h>

#include "common/utility/UsefulExtensions.h"
#include "platform/draw/Renderer.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

constexpr auto Floor = MiscUtility::RoundingType::Floor, Ceiling = MiscUtility::RoundingType::Ceiling,
               Nearest = MiscUtility::RoundingType::Round;

TEST(MiscUtilityTest, RoundsToMultiples) {
    // Ties go to the even multiple: 12.5 / 5 is 2.5 and becomes 2, hence 10, while 17.5 / 5 is 3.5
    // and becomes 4, hence 20. A step of 0 gives 0 instead of dividing.
    const struct {
        float Value;
        int Step;
        MiscUtility::RoundingType Type;
        int Expected;
    } cases[] = {{12.5f, 5, Nearest, 10}, {17.5f, 5, Nearest, 20}, {-12.5f, 5, Nearest, -10},
                 {13, 5, Floor, 10},      {13, 5, Ceiling, 15},    {7, 2, Nearest, 8},
                 {5, 0, Nearest, 0}};
    for (const auto& [value, step, type, expected] : cases) {
        EXPECT_EQ(MiscUtility::RoundToNearest(value, step, type), expected) << value << " by " << step;
    }
    EXPECT_EQ(MiscUtility::RoundToNearest(7, 2, Nearest), 8);
    EXPECT_EQ(MiscUtility::RoundToNearest(12.5, 5, Nearest), 10.0);
    // In float, 0.49999997 + 0.5 rounds up to exactly 1, so taking the floor gives 1.
    EXPECT_EQ(MiscUtility::RoundToNearestFloat(0.49999997f, 1, Nearest), 1)
        << "the sum is made in single precision";
    EXPECT_EQ(MiscUtility::RoundToNearest(0.49999997f, 1, Nearest), 0) << "and here it is not";
}

TEST(MiscUtilityTest, Interpolates) {
    EXPECT_EQ(MiscUtility::Lerp(10, 20, 0.25), 12.5);
    // The fraction is held between 0 and 1; otherwise 1.5 would give 25.
    EXPECT_EQ(MiscUtility::Lerp(10, 20, 1.5), 20);
    EXPECT_EQ(MiscUtility::Lerp(10, 20, -1), 10);
}

TEST(MiscUtilityTest, EvaluatesFormulas) {
    // The variable may be written in either case. Operators of equal rank go from left to right: 7
    // % 4 / 2 is 3 / 2, and the division keeps its fraction.
    const struct {
        std::string Formula;
        int X;
        double Expected;
    } cases[] = {{"2*x+1", 5, 11},         {"X*x", 3, 9},         {"2 - x - 1", -3, 4},
                 {"(1 + x) * -2", 4, -10}, {"7 % 4 / 2", 0, 1.5}, {"0.5*x", 3, 1.5}};
    for (const auto& [formula, x, expected] : cases) {
        EXPECT_EQ(MiscUtility::EvaluateFormula(formula, x), expected) << formula;
    }
    // The two long inputs nest 100000 levels deep and must end in the error, not in an exhausted
    // stack.
    for (const auto& formula : {std::string(), std::string("(1+2"), std::string("1+"), std::string("2 y"),
                                std::string(100000, '('), std::string(100000, '-')}) {
        EXPECT_THROW(MiscUtility::EvaluateFormula(formula, 1), InvalidArgumentError) << formula.substr(0, 10);
    }
}

TEST(MiscUtilityTest, CountsTheEditsBetweenTexts) {
    // From "flaw" to "lawn" one letter is dropped and one added. Lengths count in UTF-16 units:
    // the accented letter is one, the emoji two.
    const struct {
        std::string From, To;
        int Expected;
    } cases[] = {{"flaw", "lawn", 2}, {"", "abc", 3}, {"abc", "", 3}, {"abc", "abc", 0},
                 {"a", "A", 1},       {"é", "e", 1},  {"😀", "", 2}};
    for (const auto& [from, to, expected] : cases) {
        EXPECT_EQ(MiscUtility::ComputeNearestStringLevenshteinDistance(from, to), expected)
            << from << " " << to;
    }
}

TEST(MiscUtilityTest, TellsListsApartByTheirOrder) {
    // The sum starts at 17 and is multiplied by 31 before each element is added: 17 * 31 + 1 =
    // 528, then 528 * 31 + 2 = 16370.
    EXPECT_EQ(MiscUtility::ComputeChecksum(std::vector{1, 2}), 16370);
    EXPECT_EQ(MiscUtility::ComputeChecksum(std::vector{2, 1}), 16400);
}

TEST(MiscUtilityTest, FitsAnObjectIntoABox) {
    const auto holder = MakeObject(R"({"position": [5, 5], "rotation": 90})");
    const auto item = MakeObject(R"({
        "position": [1, 1], "ItemRescaleRotationController": {"rotation": [0, 0, 30]},
        "children": [{"position": [3, 0], "LineRenderer": {"points": [[0, 0], [4, 0]], "inWorld": false}}]
    })");
    MiscUtility::CenterAndScaleToFit(item, holder, 2, 2, false);
    const auto line = item->GetComponentInChildren<Renderer>();
    // The holder's quarter turn stands the line up, so its height and not its width fills the box
    // of 2.
    EXPECT_NEAR(line->Bounds().Height, 2, 0.1) << "it turns with its holder";
    // The visible bounds are centred on the holder, although the line hangs 3 units beside the
    // item's own origin.
    EXPECT_NEAR(Distance(line->Bounds().Center(), {5, 5}), 0, 0.01);
    Engine::Reset();
}

TEST(UsefulExtensionsTest, ShowsTimes) {
    // The timer shows the two largest units: 190800 seconds are 2 days and 5 hours. Exactly 24
    // hours still count as hours, and the clock lets its minutes run past 59.
    const struct {
        double Seconds;
        std::string Timer, WithoutSeconds, Clock;
    } cases[] = {{0, "0s", "0h 00min", "00:00"},           {59, "59s", "0h 00min", "00:59"},
                 {60, "1min 00s", "0h 01min", "01:00"},    {90, "1min 30s", "0h 01min", "01:30"},
                 {754, "12min 34s", "0h 12min", "12:34"},  {3600, "1h 00min", "1h 00min", "60:00"},
                 {9000, "2h 30min", "2h 30min", "150:00"}, {86400, "24h 00min", "24h 00min", "1440:00"},
                 {190800, "2d 05h", "2d 05h", "3180:00"}};
    for (const auto& [seconds, timer, withoutSeconds, clock] : cases) {
        EXPECT_EQ(UsefulExtensions::ToTimerString(TimeSpan::FromSeconds(seconds)), timer);
        EXPECT_EQ(UsefulExtensions::ToTimerString(TimeSpan::FromSeconds(seconds), true), withoutSeconds);
        EXPECT_EQ(MiscUtility::ConvertTimeToTimer(static_cast<float>(seconds)), clock);
    }
    // Parts of a second round up, so 59.2 shows as a full minute.
    EXPECT_EQ(MiscUtility::ConvertTimeToTimer(59.2f), "01:00");
}

TEST(UsefulExtensionsTest, RoundsDown) {
    // Values from 10 on lose all but their leading part, as 57 becomes 50; smaller and negative
    // ones stay as they are.
    const struct {
        int Value, Expected;
    } cases[] = {{-57, -57}, {9, 9},       {10, 10},       {57, 50},        {99, 90},
                 {999, 900}, {9999, 9000}, {10000, 10000}, {123456, 120000}};
    for (const auto& [value, expected] : cases) EXPECT_EQ(UsefulExtensions::Round(value), expected);
    EXPECT_EQ(UsefulExtensions::Round(45, 20), 40);
    // A value below the step is kept instead of falling to 0.
    EXPECT_EQ(UsefulExtensions::Round(15, 20), 15);
}

}  // namespace
}  // namespace ombrik
