#pragma once

#include "platform/core/Task.h"

namespace ombrik {

enum class ResumeAnswer {
    GoesOn,   // its mode is set, and it only has to begin
    Ended,    // as if the player had left it; the lobby begins anew
    Later,    // the question stays open
    Waiting,  // it can't be asked yet: the server hasn't told whether the run's tower is there
    Gone,     // there is no such run any more, and another may begin
};

// Asks a player whose run was interrupted whether it goes on. Until he decides, no other run begins.
class ResumeQuestion {
public:
    static bool IsOpen();
    // The run that waits is the one whose mode is set, and it hasn't begun yet.
    static bool HasJustPaid();
    static Task<ResumeAnswer> Ask();
    // For a player who wants to play: also waits for the server, and asks whether a run that only that could continue is
    // given up. So it is never `Waiting`.
    static Task<ResumeAnswer> AskBeforeRun();
    // Ends when the server has told whether there is a tower, if the run is one of that.
    static Task<> WaitForTower(double longestInSeconds);

    // For a lobby that opens: what the enemies of the interrupted run have left behind comes with the next rewards.
    // A run of another account is forgotten, and one of a side that lost against another device.
    static void PayChests();
};

}  // namespace ombrik
