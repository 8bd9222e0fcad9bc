// Numbers, vectors and lists on the blackboard.

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Action.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "common/utility/OperatorExtension.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Clock.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Value operations: one line for each type of value.

template <class T>
T Calculate(Operator op, const T& a, const T& b) {
    // For a type that isn't arithmetic, the operator and the original value play no part: the
    // result is the modifier, so the operation is an assignment. bool counts as arithmetic. A list
    // is copied into a new one, so that the output and the modifier don't share their elements and
    // a later change to one doesn't show in the other. A null list gives an empty list, not null.
    if constexpr (std::is_arithmetic_v<T>)
        return OperatorExtension::Calculate(op, a, b);
    else if constexpr (std::is_same_v<T, TroopList>)
        return std::make_shared<TroopList::element_type>(b ? *b : TroopList::element_type());  // a new list
    else
        return b;
}

// Changes one value on the action's own blackboard or, with a target, on the blackboard of each
// unit there. The modifier is read through the action in both cases, so several units get changed
// by the same input while each may start from its own stored value.
template <class TData, class T>
class OperationAction : public AAction<TData> {
public:
    using AAction<TData>::AAction;

private:
    void Act() override {
        const TData& data = *this->_data;
        const auto apply = [&](ParametersContainer& target) {
            // This comes before any value is read, so a value that is already set stays as it is
            // and its inputs aren't looked up.
            if (data.Operation == Operator::SET_WHEN_NOT_INITIALIZED &&
                target.IsParameterSet(data.ValueOutput))
                return;
            // The original is either what the changed blackboard holds now or the separate input,
            // which is read without regard to the target. With the separate input, running the
            // action twice starts from the same number instead of building on the first result.
            const T original = data.UseOutputAsOriginalValue ? target.GetParameter(data.ValueOutput)
                                                             : this->Get(data.OriginalValue);
            target.SetParameter(data.ValueOutput,
                                Calculate(data.Operation, original, this->Get(data.ModifierInput)));
        };
        // Without a target the action works on its own blackboard and must return here, since the
        // loop below needs a target to look up units.
        if (!data.Target.IsNotNull()) {
            apply(*this->_parameters);
            return;
        }
        // If no unit is found, nothing is written anywhere, not even on the action's own
        // blackboard.
        for (const auto& troop : this->TroopsAt(data.Target)) apply(*troop->AIModule->Parameters);
    }
};

// Makes the data class and registers the action for it. The alias is needed because the
// preprocessor would split OperationAction<Data, T> at its comma and hand ACTION_CLASS one
// argument too many. Input is the parameter form of both inputs; the output has the same form for
// each type.
#define OPERATION(Data, T, Input)                                                                   \
    class Data : public AActionData {                                                               \
        AUTHORED_CLASS(Data, AActionData)                                                           \
        Operator Operation{};                                                                       \
        bool UseOutputAsOriginalValue = true;                                                       \
        Input<T> OriginalValue, ModifierInput;                                                      \
        TargetParameter Target;                                                                     \
        AGenericParameter<T> ValueOutput;                                                           \
    };                                                                                              \
    using Data##Live = OperationAction<Data, T>;                                                    \
    ACTION_CLASS(Data##Live, "Action - OperationAction", Data, Operation, UseOutputAsOriginalValue, \
                 OriginalValue, ModifierInput, Target, ValueOutput)
OPERATION(IntOperationData, int, AGenericOptionalParameter)
OPERATION(FloatOperationData, float, AGenericOptionalParameter)
OPERATION(DoubleOperationData, double, AGenericOptionalParameter)
OPERATION(BoolOperationData, bool, AGenericOptionalParameter)
OPERATION(ScriptableTroopOperationData, Ref<ScriptableTroop>, AGenericOptionalParameter)
OPERATION(TroopOperationData, Ref<TroopController>, AGenericParameter)  // content can't contain a unit
OPERATION(TroopListOperationData, TroopList, AGenericParameter)
#undef OPERATION

// Conversions

template <class To, class From>
To Convert(From value) {
    // Only the way from a fraction to an integer needs rounding and a check.
    if constexpr (std::is_integral_v<To> && std::is_floating_point_v<From>) {
        const double rounded = Round(value);
        // The range is checked after rounding and before the cast, because casting a number that
        // an int can't hold is undefined. The condition is negated so that NaN, for which both
        // comparisons are false, is refused too. For an int, 3e9 throws, and so does infinity.
        if (!(rounded >= std::numeric_limits<To>::min() && rounded <= std::numeric_limits<To>::max())) {
            throw OutOfRangeError("The value doesn't fit an integer.");
        }
        return static_cast<To>(rounded);
    } else {
        // An int always fits a double exactly, but a float has 24 significant bits: 16777217
        // becomes 16777216.
        return static_cast<To>(value);
    }
}

template <class From, class To>
class ConvertActionData : public AActionData {
public:
    AGenericParameter<From> Input;
    AGenericParameter<To> Output;
};
// Only To has to be named, as From follows from the type of the input parameter.
template <class TData, class To>
class ConvertAction : public AAction<TData> {
public:
    using AAction<TData>::AAction;

private:
    // The conversion is finished before Set is called, so a number that doesn't fit leaves the
    // output as it was.
    void Act() override { this->Set(this->_data->Output, Convert<To>(this->Get(this->_data->Input))); }
};

#define CONVERSION(Data, From, To)                    \
    class Data : public ConvertActionData<From, To> { \
        AUTHORED_CLASS(Data, AActionData)             \
    };                                                \
    using Data##Live = ConvertAction<Data, To>;       \
    ACTION_CLASS(Data##Live, "Action - converter", Data, Input, Output)
CONVERSION(FloatToIntAction, float, int)
CONVERSION(DoubleToIntAction, double, int)
CONVERSION(FloatToDoubleAction, float, double)
CONVERSION(IntToDoubleAction, int, double)
CONVERSION(DoubleToFloatAction, double, float)
CONVERSION(IntToFloatAction, int, float)
#undef CONVERSION

template <class T>
class ExtractArrayElementData : public AActionData {
public:
    AGenericParameter<std::vector<T>> ArrayInput;
    OptionalIntParameter ElementIndexInput;
    AGenericParameter<T> ElementOutput;
};
template <class TData>
class ExtractArrayElement : public AAction<TData> {
public:
    using AAction<TData>::AAction;

private:
    void Act() override {
        const TData& data = *this->_data;
        const auto array = this->Get(data.ArrayInput);
        const int index = this->Get(data.ElementIndexInput);
        // std::ssize is signed, so a negative index is compared as such. With three elements, 0 to
        // 2 pass; an empty array refuses any index.
        if (index < 0 || index >= std::ssize(array)) {
            throw OutOfRangeError(
                Format("There is no element {0} in \"{1}\".", index, data.ArrayInput.Name()));
        }
        // The cast is right only after the check above: a negative index would turn into a huge
        // one.
        this->Set(data.ElementOutput, array[static_cast<std::size_t>(index)]);
    }
};

// The action takes a single template argument, so it can be passed to ACTION_CLASS without an
// alias.
#define EXTRACTION(Data, T)                                                                     \
    class Data : public ExtractArrayElementData<T> {                                            \
        AUTHORED_CLASS(Data, AActionData)                                                       \
    };                                                                                          \
    ACTION_CLASS(ExtractArrayElement<Data>, "Action - extract array element", Data, ArrayInput, \
                 ElementIndexInput, ElementOutput)
EXTRACTION(DoubleExtractArrayElementData, double)
EXTRACTION(IntExtractArrayElementData, int)
#undef EXTRACTION

// Numbers

class ClampActionData : public AActionData {
    AUTHORED_CLASS(ClampActionData, AActionData)
    OptionalFloatParameter MinInput = 0, MaxInput = 1;
    FloatParameter toClampInput, ClampOutput;
};
class ClampAction : public AAction<ClampActionData> {
    using Live::Live;
    void Act() override {
        const float min = Get(_data->MinInput), max = Get(_data->MaxInput), value = Get(_data->toClampInput);
        // The lower limit is tested first, so limits in the wrong order still give a defined
        // result, unlike std::clamp: with 5 and 1, a value of 3 gives 5 and a value of 7 gives 1.
        Set(_data->ClampOutput, value < min ? min : value > max ? max : value);
    }
};
ACTION_CLASS(ClampAction, "Action - Clamp", ClampActionData, MinInput, MaxInput, toClampInput, ClampOutput)

class LerpActionData : public AActionData {
    AUTHORED_CLASS(LerpActionData, AActionData)
    OptionalFloatParameter FromInput, ToInput;
    FloatParameter DeltaInput, LerpOutput;
};
class LerpAction : public AAction<LerpActionData> {
    using Live::Live;
    void Act() override {
        const float from = Get(_data->FromInput);
        // Delta is held between 0 and 1, so the result doesn't leave the range of the two ends.
        // From 10 to 20, a delta of 0.25 gives 12.5 and a delta of 2 gives 20. ToInput may be
        // below FromInput.
        Set(_data->LerpOutput,
            from + (Get(_data->ToInput) - from) * std::clamp(Get(_data->DeltaInput), 0.0f, 1.0f));
    }
};
ACTION_CLASS(LerpAction, "Action - Lerp", LerpActionData, FromInput, ToInput, DeltaInput, LerpOutput)

class GetRandomIntData : public AActionData {
    AUTHORED_CLASS(GetRandomIntData, AActionData)
    OptionalIntParameter Min, Max;  // Max isn't included
    IntParameter RandomOutput;
};
class GetRandomInt : public AAction<GetRandomIntData> {
    using Live::Live;
    void Act() override { Set(_data->RandomOutput, Random::Shared().Int(Get(_data->Min), Get(_data->Max))); }
};
ACTION_CLASS(GetRandomInt, "Action - GetRandomInt", GetRandomIntData, Min, Max, RandomOutput)

class GetRandomValueActionData : public AActionData {
    AUTHORED_CLASS(GetRandomValueActionData, AActionData)
    OptionalFloatParameter MinInput = 0, MaxInput = 1;
    FloatParameter ValueOutput;
};
class GetRandomValueAction : public AAction<GetRandomValueActionData> {
    using Live::Live;
    void Act() override {
        Set(_data->ValueOutput, Random::Shared().Float(Get(_data->MinInput), Get(_data->MaxInput)));
    }
};
ACTION_CLASS(GetRandomValueAction, "Action - Get Random Value", GetRandomValueActionData, MinInput, MaxInput,
             ValueOutput)

class GetTimeActionData : public AActionData {
    AUTHORED_CLASS(GetTimeActionData, AActionData)
    FloatParameter TimeOutput;
};
class GetTimeAction : public AAction<GetTimeActionData> {
    using Live::Live;
    // Blackboard times are floats, which get coarser as they grow: from 16384 on, neighbouring
    // values are about 0.002 apart.
    void Act() override { Set(_data->TimeOutput, static_cast<float>(Clock::Time())); }
};
ACTION_CLASS(GetTimeAction, "Action - get time action", GetTimeActionData, TimeOutput)

}  // namespace ombrik
