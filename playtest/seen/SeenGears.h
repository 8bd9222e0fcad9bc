#pragma once

#include <string>

namespace ombrik {

// What each gear and each piece promises and does on a board, what it costs, and what abilities change for boards and shops.
std::string TellGears();

}  // namespace ombrik
