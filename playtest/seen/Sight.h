#pragma once

#include <string>
#include <vector>

namespace ombrik {

class SceneObject;

// What a player sees of an object of the UI and of all below it: texts, (pictures) that tell something, the filled part of
// bars, and [buttons]. What belongs together shares a line.
std::vector<std::string> WhatIsSeen(const SceneObject& object);
// A text in one line. Of its colours only the red of what can't be paid counts.
std::string Plain(std::string text);

}  // namespace ombrik
