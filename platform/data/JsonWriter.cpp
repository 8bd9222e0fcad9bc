/*
 * Builds the JSON object for one described object: its class name first if one is asked for, then
 * its members, whose ValueTypes may call back into this writer for nested records.
 */
#include "platform/data/JsonWriter.h"

#include "platform/data/ValueType.h"

namespace ombrik {

Json JsonWriter::WriteMembers(const void* origin, const Type& type, std::string_view typeName) {
    Json::Members members;
    // One place more than the members, for the class name.
    members.reserve(type.Members().size() + 1);
    if (!typeName.empty() && !_options.TypeKey.empty()) {
        std::string name(typeName);
        if (!_options.Module.empty()) name.append(", ").append(_options.Module);
        members.emplace_back(_options.TypeKey, std::move(name));
    }
    for (const Member& member : type.Members()) {
        const void* value = member.In(origin);
        if (_options.OmitDefaults && member.Value->IsDefault(value)) continue;
        Json json = member.Value->Write(value, *this);
        if (!json.IsNull()) members.emplace_back(member.Name, std::move(json));
    }
    return members;
}

}  // namespace ombrik
