/*
 * Gives the version and the assets folder set at compile time, unless the environment names
 * another folder.
 */
#include "platform/system/Build.h"

#include <cstdlib>

namespace ombrik {

std::string build::Version() { return OMBRIK_VERSION; }

std::string build::AssetsFolder() {
    const char* folder = std::getenv("OMBRIK_ASSETS");
    return folder ? folder : OMBRIK_ASSETS;
}

}  // namespace ombrik
