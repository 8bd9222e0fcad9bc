#pragma once

#include <string>

namespace ombrik {

// What the build knows about the program.
namespace build {
std::string Version();                                        // "0.1.0"
inline constexpr const char* Identifier = "com.ombrik.game";  // by which stores and services know it
// The assets of the source tree; OMBRIK_ASSETS in the environment names another folder.
std::string AssetsFolder();
}  // namespace build

}  // namespace ombrik
