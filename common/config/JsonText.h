#pragma once

#include <string>
#include <string_view>

#include "common/IRemoteConfig.h"
#include "platform/data/Describe.h"

namespace ombrik {

// A warning: the game goes on with the value that it has.
void LogUnreadableText(const IRemoteConfig& record, const std::string& text, const Error& error);

// For OnRead of a record with a member `text` that is JSON of its own: reads it into `value`, or only the
// text's member of that name when it has one. An empty text gives an empty value. What cannot be read leaves
// a line in the log and the value as it was.
template <class T>
void ReadJsonText(const IRemoteConfig& record, const std::string& text, T& value,
                  std::string_view member = {}) {
    if (text.empty()) {
        value = {};
        return;
    }
    try {
        const Json json = Json::Parse(text);
        if (!member.empty() && !json.IsObject()) throw JsonError("expected an object");
        const Json* source = member.empty() ? &json : json.Find(member);
        if (!source) return;
        JsonReader reader;
        T read{};
        ValueTypeOf<T>().Read(&read, *source, reader);
        value = std::move(read);
    } catch (const Error& error) {
        LogUnreadableText(record, text, error);
    }
}

}  // namespace ombrik
