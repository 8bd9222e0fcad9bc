#pragma once

#include <sys/types.h>

#include <string>

namespace ombrik {

// For tools that play games in processes of their own.

// Goes on in two processes: returns 0 in the new one. Raises an Error if there can't be another: its work would be missing.
pid_t Fork();

// Ends this process once it has computed for so long. On a busy machine a sound game may take many times as long.
void EndHangAfter(int minutes);

// What became of a game, from the status of its process: "The game crashed: Segmentation fault."
std::string HowItEnded(int status);

}  // namespace ombrik
