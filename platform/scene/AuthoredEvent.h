#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/data/Json.h"
#include "platform/data/ValueType.h"

namespace ombrik {

// "When this happens, call that operation of that object": a listener that content adds to an event.
struct EventBinding {
    Ref<Object> Target;
    std::string Operation;
    Json Argument;  // null: the value of the event, if the operation takes one

    void Call(const Json& value) const;  // nothing happens when the target is gone
};

template <class E>
class AuthoredEventType;

// An event to which content binds operations too. Those are called first, and RemoveAll leaves them alone.
//
// In content: "click": "Close" calls that operation of the nearest component at or above the object that has
// it; "Menu.Select" names the object or the component; {"call": "Menu.Select", "argument": 3} passes a
// constant, without which an event with a value passes that; a list binds several.
template <class... Args>
class AuthoredEvent : public Event<Args...> {
public:
    using MemberType = AuthoredEventType<AuthoredEvent>;

    // Whether operations can take over what the event tells.
    static constexpr bool HasValue = sizeof...(Args) == 1 && (std::is_constructible_v<Json, Args> && ...);

    void Raise(Args... args) const {
        for (const EventBinding& binding : std::vector(_bindings)) {
            if constexpr (HasValue)
                binding.Call(Json(args...));
            else
                binding.Call({});
        }
        Event<Args...>::Raise(args...);
    }
    bool HasBindings() const { return !_bindings.empty(); }

private:
    template <class E>
    friend class AuthoredEventType;
    std::vector<EventBinding> _bindings;
};

// Reads and copies the bindings of authored events, whatever they pass to their listeners.
class EventBindingsType : public ValueType {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override;
    Json Write(const void* value, JsonWriter& writer) const override;
    void Copy(void* to, const void* from, const ReferenceMap& map) const override;
    bool IsDefault(const void* value) const override { return BindingsOf(value).empty(); }

protected:
    virtual std::vector<EventBinding>& BindingsOf(const void* event) const = 0;
    virtual bool HasValue() const = 0;
};

template <class E>
class AuthoredEventType : public EventBindingsType {
    std::vector<EventBinding>& BindingsOf(const void* event) const override {
        return const_cast<E*>(static_cast<const E*>(event))->_bindings;
    }
    bool HasValue() const override { return E::HasValue; }
};

}  // namespace ombrik
