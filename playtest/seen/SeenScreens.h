#pragma once

#include <string>

namespace ombrik {

// Rough pictures of runs: each phase and each popup, when it is first seen.
std::string TellScreensOfRuns();
std::string TellBoards();  // each as it begins

}  // namespace ombrik
