#pragma once

#include <string>

namespace ombrik {

// What each lesson shows to a new player, says to him and gives him.
std::string TellLessons();

}  // namespace ombrik
