#pragma once

namespace ombrik {

// Plays with players who have a phone and a tablet for one account, in turn and at the same time, without a network for a while,
// and with games that are put aside or killed. Prints the stories in which something was lost, and returns the program's exit
// code.
int PlayOnTwoDevices(int lives, int seed);

}  // namespace ombrik
