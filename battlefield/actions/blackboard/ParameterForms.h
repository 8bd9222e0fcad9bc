/*
 * Turns JSON into keys, targets or constants, and back. A plain key is a name, the shape of a
 * target's JSON picks the type of its key, and an optional field tells a key from a constant by a
 * leading "$". Building a key from its name also enters it in the table of names, so reading
 * content is also what checks the types and feeds LikelySlips. The JsonForms raise their errors,
 * while optional fields hand those of a key to the reader.
 */
#pragma once

// For source files that describe classes with keys: how these are written in content.

#include <optional>

#include "battlefield/actions/blackboard/TargetParameter.h"
#include "platform/core/Error.h"
#include "platform/data/Describe.h"

namespace ombrik {

// For OnRead of data that means nothing without one of its parts.
void Require(const auto& part, std::string_view name) {
    // Tests the part as a bool, so a number 0 counts as missing too.
    if (!part) throw FormatError("\"" + std::string(name) + "\" is missing");
}

// Notes for LikelySlips that a field takes the key's value, and can't set it.
void NoteReader(const AParameter& key);

template <class T>
struct JsonForm<AGenericParameter<T>> {
    static AGenericParameter<T> Read(const Json& json) {
        if (!json.IsString()) throw JsonError("expected the name of a key, which holds the value");
        return AGenericParameter<T>(json.AsString());
    }
    static Json Write(const AGenericParameter<T>& key) { return key.Name(); }
};
template <>
struct JsonForm<AParameter> {
    // Type 0 takes a key of any type and fixes none.
    static AParameter Read(const Json& json) { return AParameter(json.AsString(), 0); }
    static Json Write(const AParameter& key) { return key.Name(); }
};

template <>
struct JsonForm<TargetParameter> {
    static TargetParameter Read(const Json& json) {
        const std::string forms =
            R"(expected a target: "unit", ["units"], {"position": "there"} or {"object": "hand"})";
        try {
            if (const auto target = TryRead(json)) return *target;
        } catch (const FormatError& error) {  // the key has another type
            // Adds the accepted forms to the type conflict; the parentheses make the right side a
            // std::string first, as two C strings can't be added.
            throw JsonError(error.what() + ("; " + forms));
        }
        throw JsonError(forms);
    }
    // Empty when the shape fits no target, such as a list of two names; a key of another type
    // still raises. With both members, "position" wins.
    static std::optional<TargetParameter> TryRead(const Json& json) {
        if (json.IsString()) return TargetParameter(TroopParameter(json.AsString()));
        if (json.IsArray() && json.AsArray().size() == 1) {
            return TargetParameter(TroopListParameter(json.AsArray()[0].AsString()));
        }
        if (const Json* position = json.Find("position"))
            return TargetParameter(Vector3Parameter(position->AsString()));
        if (const Json* object = json.Find("object"))
            return TargetParameter(GameObjectParameter(object->AsString()));
        return {};
    }
    static Json Write(const TargetParameter& target) { return target.GetUsedParameter().Name(); }
};

// A constant is written as its own type is, a key as "$key".
template <class T>
class OptionalParameterForm : public ValueType {
    using Field = AGenericOptionalParameter<T>;

public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        auto& field = *static_cast<Field*>(value);
        if (json.IsString() && json.AsString().starts_with('$')) {
            try {
                field = Field(AGenericParameter<T>(std::string_view(json.AsString()).substr(1)));
                // A "$" field only takes the value, while a plain key field counts as one that may
                // set it.
                NoteReader(field.Parameter());
            } catch (const Error& error) {
                reader.Fail(error.what());
            }
        } else {
            // For a number or flag, the text "duration" is most likely a key without its "$", so
            // the message offers "$duration". Other types may be written as text themselves.
            if (std::is_arithmetic_v<T> && json.IsString())
                reader.Fail("expected a value, or a key as \"$" + json.AsString() + "\"");
            field = Field(ReadConstant(json, reader));
        }
    }
    Json Write(const void* value, JsonWriter& writer) const override {
        const auto& field = *static_cast<const Field*>(value);
        if (field.UseParameter()) return "$" + field.Parameter().Name();
        if constexpr (IsActionList)
            return field.Value() ? ValueTypeOf<ActionDataList>().Write(field.Value().get(), writer) : Json();
        else
            return ValueTypeOf<T>().Write(&field.Value(), writer);
    }
    // Copies of a constant action list share the one list, which is const.
    void Copy(void* to, const void* from, const ReferenceMap&) const override {
        *static_cast<Field*>(to) = *static_cast<const Field*>(from);
    }
    bool IsDefault(const void*) const override { return false; }

private:
    static constexpr bool IsActionList = std::is_same_v<T, std::shared_ptr<const ActionDataList>>;

    static T ReadConstant(const Json& json, JsonReader& reader) {
        if constexpr (IsActionList) {
            const auto actions = std::make_shared<ActionDataList>();
            ValueTypeOf<ActionDataList>().Read(actions.get(), json, reader);
            return actions;
        } else {
            T constant{};
            ValueTypeOf<T>().Read(&constant, json, reader);
            return constant;
        }
    }
};

// For times and reaches: a constant below 0 is a mistake.
class LengthForm : public OptionalParameterForm<float> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        OptionalParameterForm::Read(value, json, reader);
        // Only a constant can be checked here: -1 fails, 0 passes, and the value of "$reach" isn't
        // known yet.
        if (json.IsNumber() && json.AsDouble() < 0) reader.Fail("can't be below 0");
    }
};
// Hides the inherited MemberType, whose form would accept -1.
struct LengthParameter : OptionalFloatParameter {
    using MemberType = LengthForm;
    using OptionalFloatParameter::OptionalFloatParameter;
};

}  // namespace ombrik
