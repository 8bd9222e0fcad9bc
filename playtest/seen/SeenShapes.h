#pragma once

#include <string>

namespace ombrik {

// What is drawn of the lobby's pages on a screen of that shape, in that language.
std::string TellShape(int width, int height, const std::string& language);

}  // namespace ombrik
