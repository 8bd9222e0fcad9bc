// Plays whole runs of the game like players, and prints the results. See tools/playtest --help.

#include <fmt/format.h>

#include <cstdio>

#include "platform/core/Log.h"
#include "platform/system/Memory.h"
#include "playtest/Processes.h"
#include "playtest/lessons/Newcomer.h"
#include "playtest/levels/LevelRuns.h"
#include "playtest/month/Month.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Careers.h"
#include "playtest/players/Fingers.h"
#include "playtest/players/KilledRuns.h"
#include "playtest/players/Pulls.h"
#include "playtest/seen/SeenWalk.h"
#include "playtest/walks/AdWalk.h"
#include "playtest/walks/DebugWalk.h"
#include "playtest/walks/LobbyWalk.h"
#include "playtest/walks/RecordEdges.h"
#include "playtest/walks/ResumeWalk.h"

// The tests below stand in order of precedence: the first option that matches decides what is
// played, and whatever matches none ends in careers or levels. So "lobby" wins over pulls, but
// kills win over "newcomer". The exit status is that of the chosen function, or 2 after an
// exception.
int main(int count, char** values) {
    using namespace ombrik;
    // The C standard wants the buffer set before anything else is done with the stream, so this
    // stays the first step.
    std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);  // games that end suddenly have told all they found
    try {
        Log::SetPrintedLevel(LogLevel::Exception);
        // Without options there is nothing to play, and that counts as success.
        const auto given = PlaytestOptions::Read(count, values);
        if (!given) return 0;
        const PlaytestOptions& options = *given;
        // The process reports success as a bool, which is turned round here: true becomes status
        // 0, false 1.
        if (!options.Account.empty())
            return RunInProcess([&] { LeaveAccount(options.Data, options.Account, options); }) ? 0 : 1;
        if (options.Walk == "lobby") return WalkThroughLobby(options);
        if (options.Walk == "debug") return WalkThroughDebugTools(options);
        if (options.Walk == "ads") return WalkThroughAds(options);
        if (options.Walk == "edges") return PlayEdges(options);
        if (options.Walk == "seen") return WriteWhatIsSeen(options);
        if (options.Walk == "resume") return WalkThroughInterruptedRuns(options);
        if (options.Pulls > 0) return PlayPulls(options);
        if (options.Fingers > 0) return PlayFingers(options);
        if (options.IsMonth) return PlayMonth(options);
        if (options.Kills > 0) return PlayKilledRuns(options);
        if (options.Walk == "newcomer") return PlayNewcomer(options);
        // Reached just before careers and levels; the modes above return without it.
        UseLargePages();
        return options.IsCareer ? PlayCareers(options) : PlayLevels(options);
    } catch (const std::exception& error) {
        // Errors go to stderr, so that they don't mix with results sent to a file.
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
