#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>
#include <vector>

#include "platform/core/Error.h"

namespace ombrik {

// Something that can happen in the game. Handlers belong to the event object, not to its name: two events may
// share one, and then compare equal.
class NotificationEvent {
public:
    // A blank name is replaced by a unique one.
    explicit NotificationEvent(std::string name);
    NotificationEvent(const NotificationEvent&) = delete;
    NotificationEvent& operator=(const NotificationEvent&) = delete;

    const std::string& Name() const { return _name; }
    bool operator==(const NotificationEvent& other) const { return _name == other._name; }

private:
    std::string _name;
};

// The key/value payload of a publication. Copies share their values: what one handler writes, the later ones
// see.
class NotificationEventData {
public:
    // For those who pass payloads on; the bus does not set it.
    const NotificationEvent* Notification = nullptr;

    template <class T>
    NotificationEventData& SetValue(std::string_view key, T value) {
        if constexpr (std::is_convertible_v<T, std::string>)
            Store(key, std::any(std::string(std::move(value))));  // texts are all read as strings
        else
            Store(key, std::any(std::move(value)));
        return *this;
    }
    // The default of T when the key is missing; an InvalidCastError when the value is of another type.
    template <class T>
    T GetValue(std::string_view attribute) const {
        const std::any* value = Find(attribute);
        if (!value) return T{};
        if (const T* typed = std::any_cast<T>(value)) return *typed;
        throw InvalidCastError("The payload's \"" + std::string(attribute) + "\" is of another type.");
    }
    std::vector<std::string> GetAttributes() const;  // in the order in which they were first written
    int AttributesAmount() const { return _data ? static_cast<int>(_data->size()) : 0; }
    // Whether anything was written.
    bool IsValid() const { return _data != nullptr; }
    // Empties it for another use.
    void FlushData();

private:
    using Values = std::vector<std::pair<std::string, std::any>>;
    void Store(std::string_view key, std::any value);
    const std::any* Find(std::string_view key) const;

    std::shared_ptr<Values> _data;
};

}  // namespace ombrik
