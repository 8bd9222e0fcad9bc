#pragma once

#include <string>

namespace ombrik {

// Pages and popups of the lobby for which something happens while they are open have to look like those that are opened
// afterwards. These tell what differs:
std::string TellTurns();        // the device is turned
std::string TellDeeds();        // the player does something on one of them
std::string TellLateAnswers();  // the network comes back

}  // namespace ombrik
