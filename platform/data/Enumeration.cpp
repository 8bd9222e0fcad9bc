/*
 * Turns the text between an enumeration's braces into names with values that can be looked up at
 * run time. The constructor takes the entries from left to right, and Evaluate works out each
 * written value with the members stored so far. No method changes the list afterwards, so the
 * pointers that Find returns stay good while the object lives unchanged.
 */
#include "platform/data/Enumeration.h"

#include <algorithm>
#include <charconv>

#include "platform/core/Error.h"
#include "platform/data/Split.h"
#include "platform/data/TextCase.h"

namespace ombrik {

namespace {

// An integer, a member named before, or such values joined with | or <<.
std::int64_t Evaluate(std::string_view text, const Enumeration& known) {
    text = TrimView(text);
    // The bar is split off before the shift because it binds more loosely: "1 | 1 << 2" is 1 | 4,
    // which is 5. Splitting at the last operator groups from the left, so "1 << 2 << 3" is 4 << 3.
    if (const auto bar = text.rfind('|'); bar != std::string_view::npos) {
        return Evaluate(text.substr(0, bar), known) | Evaluate(text.substr(bar + 1), known);
    }
    if (const auto shift = text.rfind("<<"); shift != std::string_view::npos) {
        return Evaluate(text.substr(0, shift), known) << Evaluate(text.substr(shift + 2), known);
    }
    if (const auto* member = known.Find(text)) return member->Value;
    const bool isHex = text.starts_with("0x");
    const std::string_view digits = isHex ? text.substr(2) : text;
    std::int64_t value = 0;
    const auto result = std::from_chars(digits.data(), digits.data() + digits.size(), value, isHex ? 16 : 10);
    // The number has to fill the whole text: an empty operand or "4x" raises the error.
    if (result.ec != std::errc() || result.ptr != digits.data() + digits.size()) {
        throw InvalidArgumentError(known.Name() + ": the value \"" + std::string(text) +
                                   "\" is not understood.");
    }
    return value;
}

}  // namespace

Enumeration::Enumeration(std::string_view name, std::string_view members) : _name(name) {
    std::int64_t next = 0;
    while (!TrimView(members).empty()) {
        const auto comma = std::min(members.find(','), members.size());
        const std::string_view entry = members.substr(0, comma);
        members.remove_prefix(std::min(comma + 1, members.size()));
        const auto equals = entry.find('=');
        // "Low, High = 4, Both = Low | High, Next" gives 0, 4, 4 and 5: counting goes on from the
        // last value, written or not.
        const std::int64_t value =
            equals == std::string_view::npos ? next : Evaluate(entry.substr(equals + 1), *this);
        _members.push_back({std::string(TrimView(entry.substr(0, equals))), value});
        next = value + 1;
    }
}

const Enumeration::Member* Enumeration::Find(std::int64_t value) const {
    // Most enumerations count up from 0.
    if (value >= 0 && value < std::ssize(_members) && _members[value].Value == value) return &_members[value];
    // With gaps the index says nothing: in "Low, High = 4" the value 4 lies past both places and
    // is found only here.
    const auto found = std::ranges::find_if(_members, [&](const Member& m) { return m.Value == value; });
    return found == _members.end() ? nullptr : &*found;
}

const Enumeration::Member* Enumeration::Find(std::string_view name, bool ignoreCase) const {
    const auto found = std::ranges::find_if(_members, [&](const Member& m) {
        return m.Name == name || (ignoreCase && EqualIgnoringCase(m.Name, name));
    });
    return found == _members.end() ? nullptr : &*found;
}

std::vector<std::string> Enumeration::Names() const {
    std::vector<std::string> names;
    for (const Member& member : _members) names.push_back(member.Name);
    return names;
}

}  // namespace ombrik
