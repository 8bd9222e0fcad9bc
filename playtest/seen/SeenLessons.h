#pragma once

#include <string>

namespace ombrik {

// What each lesson shows to a new player, says to him and gives him.
std::string TellLessons();
// The same for somebody who has won many levels without any, on a wide screen.
std::string TellLateLessons();
// The same of that variant of the first level.
std::string TellFirstLesson(const std::string& variant);

}  // namespace ombrik
