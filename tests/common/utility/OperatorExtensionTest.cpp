/*
 * Runs OperatorExtension and ComparisonOperatorExtensions through tables of operands for several
 * types. Check calculates each case and compares it with the expected value, while the comparison
 * test tries each operator on a smaller, an equal and a larger left side. The tables fix the
 * results at the edges: overflow, division by zero, NaN and operators that a type doesn't support.
 */
#include "common/utility/OperatorExtension.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

constexpr auto Add = Operator::ADDITION, Subtract = Operator::SUBSTRACTION, Divide = Operator::DIVISION,
               Multiply = Operator::MULTIPLICATION, Modulo = Operator::MODULO, Set = Operator::SET,
               SetUnset = Operator::SET_WHEN_NOT_INITIALIZED, Min = Operator::MIN, Max = Operator::MAX;

template <class T>
struct Case {
    Operator Op;
    T A, B, Expected;
};

// Callers name T explicitly, since it can't be deduced from nested braces; the literals then
// convert to it.
template <class T>
void Check(std::initializer_list<Case<T>> cases) {
    for (const auto& [op, a, b, expected] : cases) {
        const T result = OperatorExtension::Calculate(op, a, b);
        if constexpr (std::is_floating_point_v<T>) {
            // NaN is unequal to itself, so EXPECT_EQ would fail even where NaN is the right
            // result.
            if (std::isnan(expected) && std::isnan(result)) continue;
        }
        EXPECT_EQ(result, expected) << a << " " << NameOf(op) << " " << b;
    }
}

TEST(OperatorExtensionTest, Calculates) {
    constexpr int lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
    // Overflow wraps around: 65536 * 65536 is 2 to the 32nd, which leaves 0. Dividing by 0 gives
    // 0, and the remainder by 0 gives the left operand. The lowest value divided by -1 has no
    // positive counterpart and stays the lowest.
    Check<int>({{Add, 2, 3, 5},
                {Add, highest, 1, lowest},
                {Subtract, lowest, 1, highest},
                {Multiply, 65536, 65536, 0},
                {Divide, 7, 2, 3},
                {Divide, -7, 2, -3},
                {Divide, 5, 0, 0},
                {Divide, 7, -1, -7},
                {Divide, lowest, -1, lowest},
                {Modulo, -7, 2, -1},
                {Modulo, 5, 0, 5},
                {Modulo, lowest, -1, 0},
                {Set, 1, 2, 2},
                {SetUnset, 1, 2, 2},
                {Min, 1, 2, 1},
                {Max, 1, 2, 2}});

    constexpr std::int64_t lowestLong = std::numeric_limits<std::int64_t>::min();
    // 1 << 40 doesn't fit into 32 bits, so a detour through int would show.
    Check<std::int64_t>({{Add, 1LL << 40, 1, (1LL << 40) + 1}, {Divide, lowestLong, -1, lowestLong}});

    constexpr float infinity = std::numeric_limits<float>::infinity(),
                    nan = std::numeric_limits<float>::quiet_NaN();
    // Unlike int, float follows IEEE division: 1 / 0 is infinity and 0 / 0 is NaN.
    Check<float>({{Divide, 1, 0, infinity},
                  {Divide, 0, 0, nan},
                  {Modulo, 5.5f, 2, 1.5f},
                  {Modulo, -5.5f, 2, -1.5f},
                  {Min, nan, 3, 3},
                  {Max, 3, nan, nan},
                  {Max, 3, 4, 4}});
    // Min of NaN and 3 is NaN for double but 3 for float, so the two types can't simply share one
    // implementation.
    Check<double>({{Min, nan, 3, nan}, {Max, 3, nan, nan}, {Min, 3, 4, 3}, {Add, 0.1, 0.2, 0.1 + 0.2}});

    Check<bool>({{Set, true, false, false}, {SetUnset, false, true, true}});
    // Booleans can be set, but adding them throws.
    EXPECT_THROW(OperatorExtension::Calculate(Add, true, true), OutOfRangeError);
    EXPECT_THROW(OperatorExtension::Calculate(Operator(9), 1, 1), OutOfRangeError);
}

TEST(OperatorExtensionTest, Compares) {
    using Comparison = ComparisonOperator;
    // The three flags are the expected answers when the left side is less than, equal to or
    // greater than the right one. Each is checked with another type: double, int and bool.
    const struct {
        Comparison Op;
        bool Less, Equal, Greater;
    } cases[] = {
        {Comparison::NONE, false, false, false},    {Comparison::EQUAL, false, true, false},
        {Comparison::SUPERIOR, false, false, true}, {Comparison::SUPERIOR_OR_EQUAL, false, true, true},
        {Comparison::INFERIOR, true, false, false}, {Comparison::INFERIOR_OR_EQUAL, true, true, false},
        {Comparison::NOT_EQUAL, true, false, true}};
    for (const auto& [op, less, equal, greater] : cases) {
        EXPECT_EQ(ComparisonOperatorExtensions::IsValid(op, 1.5, 2.0), less) << NameOf(op);
        EXPECT_EQ(ComparisonOperatorExtensions::IsValid(op, 2, 2), equal) << NameOf(op);
        EXPECT_EQ(ComparisonOperatorExtensions::IsValid(op, true, false), greater) << NameOf(op);
    }
    // The table holds seven operators, yet 6 is refused, so their values don't run from 0 to 6.
    EXPECT_THROW(ComparisonOperatorExtensions::IsValid(Comparison(6), 1, 1), OutOfRangeError);

    using std::any;
    EXPECT_TRUE(ComparisonOperatorExtensions::IsValid(Comparison::INFERIOR, any(1), any(2)));
    // An empty value or one of another type makes even NOT_EQUAL false: such operands don't
    // compare at all.
    for (const any& other : {any(), any(2.0), any("2")})
        EXPECT_FALSE(ComparisonOperatorExtensions::IsValid(Comparison::NOT_EQUAL, any(1), other));
}

}  // namespace
}  // namespace ombrik
