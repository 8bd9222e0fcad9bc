#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace ombrik {

// The names and numbers of an enumeration's members, in the order in which they are written.
class Enumeration {
public:
    struct Member {
        std::string Name;
        std::int64_t Value;
    };

    // `members` is the text between the braces of the enumeration: "Low, High = 4, Both = 1 | 4". Values may
    // be integers, members named before, and these joined with | and <<.
    Enumeration(std::string_view name, std::string_view members);

    const std::string& Name() const { return _name; }
    const std::vector<Member>& Members() const { return _members; }
    // The first member with this value, or null.
    const Member* Find(std::int64_t value) const;
    const Member* Find(std::string_view name, bool ignoreCase = false) const;
    std::vector<std::string> Names() const;

private:
    std::string _name;
    std::vector<Member> _members;
};

// Defines an `enum class` together with the names of its members:
//     DESCRIBED_ENUM(CompletionStatus, NONE, FAIL, SUCCESS)
#define DESCRIBED_ENUM(Enum, ...)                                            \
    enum class Enum : int { __VA_ARGS__ };                                   \
    inline const ::ombrik::Enumeration& EnumerationOf(Enum) {                \
        static const ::ombrik::Enumeration enumeration(#Enum, #__VA_ARGS__); \
        return enumeration;                                                  \
    }

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E e) {
    EnumerationOf(e);
};

// The member's name; its number when it has none.
template <DescribedEnum E>
std::string NameOf(E value) {
    const auto* member = EnumerationOf(value).Find(static_cast<std::int64_t>(value));
    return member ? member->Name : std::to_string(static_cast<std::int64_t>(value));
}

template <DescribedEnum E>
std::optional<E> EnumFromName(std::string_view name, bool ignoreCase = false) {
    const auto* member = EnumerationOf(E{}).Find(name, ignoreCase);
    return member ? std::optional(static_cast<E>(member->Value)) : std::nullopt;
}

}  // namespace ombrik
