#pragma once

#include <string>

namespace ombrik {

// What players see on the pages of the lobby.
std::string TellPagesOfYoungPlayer();

}  // namespace ombrik
