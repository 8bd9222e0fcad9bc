#pragma once

#include <string_view>
#include <type_traits>

#include "platform/data/Json.h"
#include "platform/data/Type.h"

namespace ombrik {

class Object;

// The dialects of JSON that the game writes.
struct JsonWriteOptions {
    // Leaves out members that are 0, false, none or a date that is not set; otherwise only those that are none.
    // Texts, lists and records are written, also empty ones.
    bool OmitDefaults = false;
    bool EnumsAsNames = true;
    // Written first when a value's class is not the one that its member declares; never when it is empty.
    std::string_view TypeKey = "$type";
    std::string_view Module = {};  // written behind that class: "Items.Spinner, Module"
    // Gives the text for a reference to an object or asset; without it such members are left out.
    Json (*WriteReference)(const Object& target) = nullptr;
};

// Turns described objects into JSON, members in the order of their description.
class JsonWriter {
public:
    explicit JsonWriter(JsonWriteOptions options = {}) : _options(options) {}

    template <class Record>
    Json Write(const Record& record) {
        if constexpr (std::is_base_of_v<Described, Record>) {
            return WriteMembers(static_cast<const Described*>(&record), record.GetType());
        } else {
            return WriteMembers(&record, Record::StaticType());
        }
    }

    // For value types.
    Json WriteMembers(const void* origin, const Type& type, std::string_view typeName = {});
    const JsonWriteOptions& Options() const { return _options; }

private:
    JsonWriteOptions _options;
};

}  // namespace ombrik
