#pragma once

#include <string>
#include <vector>

namespace ombrik {

class SceneObject;

// Finds faults below an object of the UI that players would notice: texts that are cut off, texts and buttons that lie
// partly outside of the screen, and buttons that are covered. Parts of lists may lie outside.
std::vector<std::string> FindScreenFaults(const SceneObject& root);

}  // namespace ombrik
