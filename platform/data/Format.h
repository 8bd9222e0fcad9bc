#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "platform/data/Enumeration.h"

namespace ombrik {

// One value that a format shows. Numbers are kept, everything else is only referred to: it has to live until
// the text is made. Classes take part through an operation `ToText()` or `ToText(std::string_view format)`.
class FormatArgument {
public:
    template <class T>
    FormatArgument(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            _value = std::string_view(value ? "True" : "False");
        else if constexpr (std::is_same_v<T, char>)
            _value = std::string_view(&value, 1);
        else if constexpr (std::is_convertible_v<const T&, std::string_view>)
            _value = std::string_view(value);
        else if constexpr (std::is_floating_point_v<T>)
            _value = value;
        else if constexpr (std::unsigned_integral<T>)
            _value = static_cast<std::uint64_t>(value);
        else if constexpr (std::integral<T>)
            _value = static_cast<std::int64_t>(value);
        else
            _value = Other{&value, &TextOf<T>};
    }

    // Raises a FormatError when the number cannot be written like that.
    void AppendTo(std::string& text, std::string_view format) const;

private:
    struct Other {
        const void* Value;
        std::string (*ToText)(const void* value, std::string_view format);
    };

    template <class T>
    static std::string TextOf(const void* value, std::string_view format) {
        const T& object = *static_cast<const T*>(value);
        if constexpr (std::is_enum_v<T>)
            return NameOf(object);
        else if constexpr (requires { object.ToText(format); })
            return format.empty() ? object.ToText() : object.ToText(format);
        else
            return object.ToText();
    }

    std::variant<std::string_view, std::int64_t, std::uint64_t, float, double, Other> _value;
};

// Fills in a composite format, which may come from a translation: "{0}" stands for the first argument,
// "{1:00}" for the second one with at least two digits, "{{" for a brace. Raises a FormatError when the
// format is malformed or asks for an argument that is missing.
//
// Formats of numbers:
//     D2 or 00       two digits or more (D only for integers)
//     F2 or 0.00     two decimals; 0.## up to two
//     N0 or #,##0    thousands separated by commas
//     +0.0;-0.0;0    of their own for negative numbers and zero
// Other characters stand for themselves, in quotes if need be. Numbers are rounded as they are read: 0.45 to
// one decimal is 0.5.
std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments);

template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
    if constexpr (sizeof...(arguments) == 0) {
        return FormatWith(format, {});
    } else {
        const FormatArgument list[] = {arguments...};
        return FormatWith(format, list);
    }
}

}  // namespace ombrik
