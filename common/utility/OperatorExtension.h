#pragma once

#include <any>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Arithmetic and comparisons whose operator is data: authored actions and conditions choose it by name.
DESCRIBED_ENUM(Operator, ADDITION, SUBSTRACTION, DIVISION, MULTIPLICATION, MODULO, SET,
               SET_WHEN_NOT_INITIALIZED, MIN, MAX)
DESCRIBED_ENUM(ComparisonOperator, NONE, EQUAL, SUPERIOR, SUPERIOR_OR_EQUAL, INFERIOR, INFERIOR_OR_EQUAL,
               NOT_EQUAL = 8)

class OperatorExtension {
public:
    // For float, double, int, std::int64_t and bool. Integers wrap around and never trap: x / 0 is 0, x % 0
    // is x. Booleans can only be set. Raises an OutOfRangeError for an operator that the type does not have.
    //
    // SET_WHEN_NOT_INITIALIZED sets: whether there is a value already is for the caller to know.
    template <class Number>
    static Number Calculate(Operator op, Number a, Number b);

    // References, and lists of them, have no arithmetic: whatever the operator, the second one is taken.
    template <class T>
    static Ref<T> Calculate(Operator, const Ref<T>&, const Ref<T>& b) {
        return b;
    }
    template <class T>
    static std::vector<Ref<T>> Calculate(Operator, const std::vector<Ref<T>>&, const std::vector<Ref<T>>& b) {
        return b;
    }
};

class ComparisonOperatorExtensions {
public:
    // "a op b", for the types above; true is more than false. NONE never holds. Raises an OutOfRangeError for
    // a value that is no operator.
    template <class Value>
    static bool IsValid(ComparisonOperator comparisonOperator, Value a, Value b);
    // For values whose type shows only now. Two that are not of the same one of these types never compare.
    static bool IsValid(ComparisonOperator comparisonOperator, const std::any& a, const std::any& b);
};

}  // namespace ombrik
