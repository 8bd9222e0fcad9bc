/*
 * Turns what content says about an event into bindings of a target, an operation and an argument,
 * and calls them. Operation and argument are checked against the target's type while reading, so
 * that a call only has to ask whether the target is still there. Reading replaces the whole list
 * of an event; copying passes each target through the reference map.
 */
#include "platform/scene/AuthoredEvent.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

namespace {

// Finds the component that a binding means: one that has the operation.
class OperationTarget : public ReferenceType {
public:
    explicit OperationTarget(std::string operation)
        : _operation(std::move(operation)), _name("component with the operation " + _operation) {}

    std::string_view TargetName() const override { return _name; }
    bool Accepts(Object* target) const override {
        return target && target->GetType().FindOperation(_operation);
    }

    Object* Get(const void*) const override { return nullptr; }
    void Set(void*, Object*) const override {}
    void Read(void*, const Json&, JsonReader&) const override {}
    Json Write(const void*, JsonWriter&) const override { return {}; }
    void Copy(void*, const void*, const ReferenceMap&) const override {}
    bool IsDefault(const void*) const override { return false; }

private:
    std::string _operation;
    // Has to stay declared after _operation, from which it is built: members are initialised in
    // the order of their declaration.
    std::string _name;
};

EventBinding ReadBinding(const Json& json, bool hasValue, JsonReader& reader) {
    const Json* call = json.IsObject() ? json.Find("call") : &json;
    if (!call || !call->IsString())
        reader.Fail("a binding is \"Object.Operation\" or {\"call\": ..., \"argument\": ...}");
    const std::string& text = call->AsString();
    // The last dot counts, so the target's part may have dots itself: "Menu.Page.Select" splits
    // into "Menu.Page" and "Select".
    const auto dot = text.rfind('.');
    EventBinding binding;
    binding.Operation = dot == std::string::npos ? text : text.substr(dot + 1);
    if (const Json* argument = json.Find("argument")) binding.Argument = *argument;
    const Json target = dot == std::string::npos ? Json("") : Json(text.substr(0, dot));
    binding.Target = valueTypes::ReadReference(target, OperationTarget(binding.Operation), reader);
    // Used without a null test, here and in Call: this relies on OperationTarget, which accepts
    // only objects that have the operation.
    const bool takesArgument = binding.Target->GetType().FindOperation(binding.Operation)->TakesArgument;
    // An argument written as null counts as none, so it is an error too unless the event has a
    // value to pass.
    if (takesArgument && binding.Argument.IsNull() && !hasValue) reader.Fail(text + " needs an argument");
    if (!takesArgument && !binding.Argument.IsNull()) reader.Fail(text + " takes no argument");
    return binding;
}

}  // namespace

void EventBinding::Call(const Json& value) const {
    if (!Target) return;
    // A constant goes before the event's value: with 3 bound, an event that tells 5 still passes
    // 3.
    Target->GetType().FindOperation(Operation)->Call(*Target, Argument.IsNull() ? value : Argument);
}

void EventBindingsType::Read(void* value, const Json& json, JsonReader& reader) const {
    std::vector<EventBinding> bindings;
    if (json.IsArray()) {
        for (const Json& each : json.AsArray()) bindings.push_back(ReadBinding(each, HasValue(), reader));
    } else if (!json.IsNull()) {
        bindings.push_back(ReadBinding(json, HasValue(), reader));
    }
    // Replaced only when all entries are read; null leaves an event without bindings.
    BindingsOf(value) = std::move(bindings);
}

Json EventBindingsType::Write(const void*, JsonWriter&) const { return {}; }

void EventBindingsType::Copy(void* to, const void* from, const ReferenceMap& map) const {
    // A copy of the list, not a reference: the loop would otherwise change the targets of the
    // source.
    auto bindings = BindingsOf(from);
    for (EventBinding& binding : bindings) binding.Target = map.CopyOf(binding.Target.Get());
    BindingsOf(to) = std::move(bindings);
}

}  // namespace ombrik
