/*
 * Turns the names of keys into numbers, so that all content with one name means the same value,
 * and counts their uses to find misspelt ones. Named keys count up from 1 in order of first use,
 * private ones down from -1, and 0 is no key. A named key's id is a place in one table, which
 * therefore only grows.
 */
#include "battlefield/actions/blackboard/Parameter.h"

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "platform/core/Error.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

namespace {

struct Key {
    std::string Name;
    // Index in ParameterValue; 0 while only untyped keys have used the name.
    std::size_t Type = 0;
    int Uses = 0;
    int Readers = 0;  // uses that can't set it
};

// By id - 1.
std::vector<Key>& Keys() {
    // Made on first use, so that keys built during static initialisation find it.
    static std::vector<Key> keys;
    return keys;
}

constexpr const char* TypeNames[] = {"nothing",
                                     "a flag",
                                     "an integer",
                                     "a number",
                                     "a large number",
                                     "a position",
                                     "integers",
                                     "numbers",
                                     "a unit",
                                     "units",
                                     "a kind of unit",
                                     "a modifier",
                                     "a type of modifier",
                                     "a projectile",
                                     "a projectile's context",
                                     "an entity",
                                     "an object",
                                     "particles",
                                     "a tween",
                                     "tweens",
                                     "an action",
                                     "actions",
                                     "a gear",
                                     "gears",
                                     "orbs"};
// The type's index picks its text, so both lists need the same order; only the length is checked
// here.
static_assert(std::size(TypeNames) == std::variant_size_v<ParameterValue>);

}  // namespace

AParameter::AParameter(std::string_view name, std::size_t type) {
    if (name.empty()) return;
    auto found = std::ranges::find(Keys(), name, &Key::Name);
    // The place is the end here, so this appends and the ids given out before stay right.
    if (found == Keys().end()) found = Keys().insert(found, {std::string(name), 0});
    if (found->Type == 0) found->Type = type;
    if (type != 0 && found->Type != type) {
        throw FormatError("the key \"" + std::string(name) + "\" holds " + TypeNames[found->Type] +
                          " elsewhere, and " + TypeNames[type] + " here");
    }
    ++found->Uses;
    _id = static_cast<int>(found - Keys().begin()) + 1;
}

std::vector<std::string> AParameter::LikelySlips() {
    std::vector<std::string> slips;
    for (const Key& key : Keys()) {
        const bool isLonely = key.Uses <= 1;
        // Three uses, all by "$" fields, give 3 readers: nothing sets the key. With 2 readers the
        // third use may set it, so it isn't listed.
        if (!isLonely && key.Readers < key.Uses) continue;
        std::vector<std::string> others;
        for (const Key& other : Keys()) {
            if (&other != &key) others.push_back(other.Name);
        }
        slips.push_back((isLonely ? "only one field uses the key \"" : "nothing sets the key \"") + key.Name +
                        "\"" + DidYouMean(key.Name, others));
    }
    return slips;
}

void NoteReader(const AParameter& key) { ++Keys()[key.Id() - 1].Readers; }

AParameter AParameter::Private() {
    static int next = 0;
    AParameter key;
    // Below 0, so it never meets the id of a name: -1, then -2.
    key._id = --next;
    return key;
}

std::string AParameter::Name() const { return _id > 0 ? Keys()[_id - 1].Name : "#" + std::to_string(-_id); }

std::size_t AParameter::ParameterType() const { return _id > 0 ? Keys()[_id - 1].Type : 0; }

}  // namespace ombrik
