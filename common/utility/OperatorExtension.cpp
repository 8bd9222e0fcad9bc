/*
 * Carries out arithmetic and comparisons whose operator arrives as a value at run time. Calculate
 * settles the two set operators first, then sends the others to small helpers that treat integers
 * and floating point apart. The comparison of two std::any values finds the type they share and
 * passes on to the typed one. An operator that finds no case ends in RefuseOperator, which throws.
 */
#include "common/utility/OperatorExtension.h"

#include <cmath>
#include <concepts>
#include <cstdint>

#include "platform/core/Error.h"
#include "platform/data/Numbers.h"

namespace ombrik {
namespace {

// Signed overflow is undefined in C++, so integers take the wrapping helpers here and in the two
// functions below; floating point uses the plain operator.
template <class T>
T Add(T a, T b) {
    if constexpr (std::integral<T>) return WrappingAdd(a, b);
    return a + b;
}

template <class T>
T Subtract(T a, T b) {
    if constexpr (std::integral<T>) return WrappingSubtract(a, b);
    return a - b;
}

template <class T>
T Multiply(T a, T b) {
    if constexpr (std::integral<T>) return WrappingMultiply(a, b);
    return a * b;
}

template <class T>
T Divide(T a, T b) {
    if constexpr (std::integral<T>) {
        if (b == 0) return 0;
        // The smallest integer has no positive counterpart, so dividing it by -1 would overflow.
        // Subtracting from 0 with wrap-around gives the same result for other values and returns
        // the smallest one unchanged.
        if (b == -1) return WrappingSubtract(T{0}, a);
    }
    return a / b;
}

template <class T>
T Remainder(T a, T b) {
    if constexpr (std::integral<T>) {
        if (b == 0) return a;
        // The remainder by -1 is 0 for every integer, but computing it for the smallest one would
        // overflow like the division.
        return b == -1 ? 0 : a % b;
    } else {
        // The result has the sign of a: -7.5 and 2 give -1.5. A b of 0 gives not-a-number, unlike
        // the integer case.
        return std::fmod(a, b);
    }
}

// Whether the result is not-a-number: for doubles if either side is. For floats the second side wins.
template <class T>
bool IsSpoilt(T a, T b) {
    return std::same_as<T, double> && (std::isnan(double(a)) || std::isnan(double(b)));
}

[[noreturn]] void RefuseOperator(const char* argument, int value) {
    throw OutOfRangeError(std::string(argument) + ": there is no operator " + std::to_string(value) +
                          " here.");
}

}  // namespace

template <class Number>
Number OperatorExtension::Calculate(Operator op, Number a, Number b) {
    // This stands before the type check because setting is all that bool supports.
    if (op == Operator::SET || op == Operator::SET_WHEN_NOT_INITIALIZED) return b;
    if constexpr (!std::same_as<Number, bool>) {
        switch (op) {
            case Operator::ADDITION:
                return Add(a, b);
            case Operator::SUBSTRACTION:
                return Subtract(a, b);
            case Operator::DIVISION:
                return Divide(a, b);
            case Operator::MULTIPLICATION:
                return Multiply(a, b);
            case Operator::MODULO:
                return Remainder(a, b);
            case Operator::MIN:
                // A sum with not-a-number is not-a-number, so a + b passes it on for doubles. For
                // floats the comparison is false and b is taken: not-a-number and 3 give 3, the
                // other way round gives not-a-number.
                return IsSpoilt(a, b) ? a + b : a < b ? a : b;
            case Operator::MAX:
                return IsSpoilt(a, b) ? a + b : a > b ? a : b;
            default:
                break;
        }
    }
    // Reached by bool with anything but the set operators, and by other types with a number that
    // is no operator.
    RefuseOperator("op", static_cast<int>(op));
}

// With not-a-number on either side only NOT_EQUAL holds, as usual for floating point.
template <class Value>
bool ComparisonOperatorExtensions::IsValid(ComparisonOperator comparisonOperator, Value a, Value b) {
    switch (comparisonOperator) {
        case ComparisonOperator::NONE:
            return false;
        case ComparisonOperator::EQUAL:
            return a == b;
        case ComparisonOperator::SUPERIOR:
            return a > b;
        case ComparisonOperator::SUPERIOR_OR_EQUAL:
            return a >= b;
        case ComparisonOperator::INFERIOR:
            return a < b;
        case ComparisonOperator::INFERIOR_OR_EQUAL:
            return a <= b;
        case ComparisonOperator::NOT_EQUAL:
            return a != b;
    }
    // Only numbers outside the enumeration get here, such as 6 or 7 in the gap before NOT_EQUAL.
    RefuseOperator("comparisonOperator", static_cast<int>(comparisonOperator));
}

namespace {

template <class... Values>
bool IsValidAsAny(ComparisonOperator comparisonOperator, const std::any& a, const std::any& b) {
    // The pointer form of any_cast gives null for another type instead of throwing. An int 5 and a
    // std::int64_t 5 therefore fail every operator, NOT_EQUAL included.
    const auto holds = [&]<class Value>(Value) {
        const auto* first = std::any_cast<Value>(&a);
        const auto* second = std::any_cast<Value>(&b);
        return first && second &&
               ComparisonOperatorExtensions::IsValid<Value>(comparisonOperator, *first, *second);
    };
    // Tries the types in turn and stops at the first that holds; both values can match one type at
    // most.
    return (holds(Values{}) || ...);
}

}  // namespace

bool ComparisonOperatorExtensions::IsValid(ComparisonOperator comparisonOperator, const std::any& a,
                                           const std::any& b) {
    return IsValidAsAny<float, double, int, std::int64_t, bool>(comparisonOperator, a, b);
}

// The template bodies are in this file, so a type that is not instantiated here compiles elsewhere
// but fails to link.
#define INSTANTIATE(T)                                          \
    template T OperatorExtension::Calculate<T>(Operator, T, T); \
    template bool ComparisonOperatorExtensions::IsValid<T>(ComparisonOperator, T, T);
INSTANTIATE(float)
INSTANTIATE(double)
INSTANTIATE(int)
INSTANTIATE(std::int64_t)
INSTANTIATE(bool)
#undef INSTANTIATE

}  // namespace ombrik
