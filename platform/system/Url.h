#pragma once

#include <string>
#include <string_view>

namespace ombrik {

// Makes a text a part of a web address: everything but letters, digits and -._~ becomes %XX.
std::string EscapeUrl(std::string_view text);

}  // namespace ombrik
