#pragma once

#include <string>
#include <vector>

namespace ombrik {

class SceneObject;

// What a player would complain about, below that object of the UI: texts that are cut off, texts and buttons that are not wholly
// on the screen, and buttons that something else covers. What a list can bring into view is where it belongs.
std::vector<std::string> FindScreenFaults(const SceneObject& root);

}  // namespace ombrik
