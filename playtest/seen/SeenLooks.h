#pragma once

#include <string>

namespace ombrik {

// Rough pictures, a letter for a colour: what units look like while they fight, suffer and fall, and the fields on which they
// do so. Whatever is drawn elsewhere, otherwise or no more shows.
std::string TellLooks();

}  // namespace ombrik
