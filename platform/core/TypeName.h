#pragma once

#include <string_view>

namespace ombrik {

// The short name of a class or interface, without namespaces: "Spinner". For messages; known to the compiler,
// so it also works for classes that are not described.
template <class T>
constexpr std::string_view ShortName() {
    std::string_view text = __PRETTY_FUNCTION__;  // "... ShortName() [T = ombrik::Items::Gear]"
    text = text.substr(text.find("T = ") + 4);
    text = text.substr(0, text.rfind(']'));
    const std::string_view plain = text.substr(0, text.find('<'));
    const auto colon = plain.rfind(':');
    return colon == std::string_view::npos ? text : text.substr(colon + 1);
}

}  // namespace ombrik
