/*
 * Keeps a payload as a list of key/value pairs, which the first write creates and which copies
 * made after that share.
 */
#include "framework/notifications/NotificationEvent.h"

#include "platform/system/Device.h"

namespace ombrik {

NotificationEvent::NotificationEvent(std::string name) : _name(std::move(name)) {
    // Nothing but blanks, or nothing at all, gives npos here.
    if (_name.find_first_not_of(" \t\r\n") == std::string::npos) _name = Device::NewUuid();
}

std::vector<std::string> NotificationEventData::GetAttributes() const {
    std::vector<std::string> keys;
    if (_data) {
        for (const auto& [key, value] : *_data) keys.push_back(key);
    }
    return keys;
}

// Copies that share the list are emptied with it.
void NotificationEventData::FlushData() {
    if (_data)
        _data->clear();
    else
        _data = std::make_shared<Values>();
}

void NotificationEventData::Store(std::string_view key, std::any value) {
    if (!_data) _data = std::make_shared<Values>();
    // An existing key gets its new value in place, so that GetAttributes keeps the order of the
    // first writes.
    for (auto& [name, stored] : *_data) {
        if (name != key) continue;
        stored = std::move(value);
        return;
    }
    _data->emplace_back(key, std::move(value));
}

const std::any* NotificationEventData::Find(std::string_view key) const {
    if (!_data) return nullptr;
    for (const auto& [name, value] : *_data) {
        if (name == key) return &value;
    }
    return nullptr;
}

}  // namespace ombrik
