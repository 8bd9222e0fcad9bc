/*
 * Fills an object from JSON by looking up each member in its Type and handing the value to the
 * member's own type, together with this reader. Places on the call stack form a chain from _place
 * outwards, from which Fail builds the path in a message. Once the members are set,
 * type.Read(origin) runs on the whole object.
 */
#include "platform/data/JsonReader.h"

#include <fmt/format.h>

#include "platform/data/Suggestion.h"
#include "platform/data/ValueType.h"

namespace ombrik {

void JsonReader::Populate(void* origin, const Type& type, const Json& json) {
    if (_options.Lenient && json.IsNull()) return;
    if (!json.IsObject())
        Fail(fmt::format("expected an object ({}), found {}", type.Name(), json.KindText()));
    for (const auto& [name, value] : json.AsObject()) {
        if (!PopulateMember(origin, type, name, value) && _options.RefuseUnknown &&
            name != _options.TypeKey) {
            const Place place(*this, name);
            std::vector<std::string> names;
            for (const Member& member : type.Members())
                names.push_back(_options.Authored ? member.ContentName : member.Name);
            Fail(fmt::format("{} has no such member{}", type.Name(), DidYouMean(name, names)));
        }
    }
    // Only this call is inside the try: errors from members already carry their path and would get
    // it twice.
    try {
        type.Read(origin);
    } catch (const Error& error) {
        Fail(error.what());
    }
}

bool JsonReader::PopulateMember(void* origin, const Type& type, std::string_view name, const Json& json) {
    const Member* member =
        _options.Authored ? type.FindMemberOfContent(name) : type.FindMember(name, _options.IgnoreCase);
    if (!member) return false;
    // Tells true, since the member exists and must not be reported as unknown.
    if (_options.SkipNull && json.IsNull()) return true;
    const Place place(*this, name);
    member->Value->Read(member->In(origin), json, *this);
    return true;
}

void JsonReader::PopulateShort(void* origin, const Type& type, const Json& json) {
    if (json.IsObject()) return Populate(origin, type, json);
    const Member* member = type.MainMember();
    if (!member) Fail(type.Name() + " has no member for a single value");
    member->Value->Read(member->In(origin), json, *this);
    try {
        type.Read(origin);
    } catch (const Error& error) {
        Fail(error.what());
    }
}

void JsonReader::Fail(std::string_view message) const {
    std::string path;
    // Goes from the innermost place outwards and puts each step in front: "color", "image.color",
    // "[2].image.color", "children[2].image.color". No dot goes before a bracket.
    for (const Place* place = _place; place; place = place->_outer) {
        std::string step =
            place->_name.empty() ? fmt::format("[{}]", place->_index) : std::string(place->_name);
        if (!path.empty() && path.front() != '[') step += '.';
        path.insert(0, step);
    }
    if (!_root.empty()) path = path.empty() || path.front() == '[' ? _root + path : _root + '.' + path;
    throw JsonError(path.empty() ? std::string(message) : fmt::format("{}: {}", path, message));
}

void JsonReader::NoteOrRethrow() {
    // Must be called from a catch block, because a bare throw without a current exception ends the
    // program.
    if (!_options.Problems) throw;
    try {
        throw;
    } catch (const std::exception& error) {
        _options.Problems->push_back(error.what());
    }
}

}  // namespace ombrik
