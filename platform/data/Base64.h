#pragma once

#include <string>
#include <string_view>

namespace ombrik {

std::string EncodeBase64(std::string_view bytes);

// Takes both alphabets, the standard one and the one for web addresses, with or without "=" at the end.
// Raises a FormatError for anything else.
std::string DecodeBase64(std::string_view text);

}  // namespace ombrik
