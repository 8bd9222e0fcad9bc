// Plays whole runs of the game as its players do, and says how they went: tools/playtest --help

#include <fmt/format.h>

#include "platform/core/Log.h"
#include "platform/system/Memory.h"
#include "playtest/Accounts.h"
#include "playtest/AdWalk.h"
#include "playtest/Careers.h"
#include "playtest/DebugWalk.h"
#include "playtest/Fingers.h"
#include "playtest/KilledRuns.h"
#include "playtest/LevelRuns.h"
#include "playtest/LobbyWalk.h"
#include "playtest/Month.h"
#include "playtest/Newcomer.h"
#include "playtest/Processes.h"
#include "playtest/Pulls.h"
#include "playtest/RecordEdges.h"

int main(int count, char** values) {
    using namespace ombrik;
    try {
        Log::SetPrintedLevel(LogLevel::Exception);
        const auto options = PlaytestOptions::Read(count, values);
        if (!options.Account.empty()) {
            bool isThere = false;
            RunInProcesses(
                1, [&](int) { LeaveAccount(options.Data, options.Account, options); },
                [&](int, bool hasSucceeded) { return isThere = hasSucceeded; });
            return isThere ? 0 : 1;
        }
        if (options.Walk == "lobby") return WalkThroughLobby(options);
        if (options.Walk == "debug") return WalkThroughDebugTools(options);
        if (options.Walk == "ads") return WalkThroughAds(options);
        if (options.Walk == "edges") return PlayEdges(options);
        if (options.Pulls > 0) return PlayPulls(options);
        if (options.Fingers > 0) return PlayFingers(options);
        if (options.IsMonth) return PlayMonth(options);
        if (options.Kills > 0) return PlayKilledRuns(options);
        if (options.Walk == "newcomer") return PlayNewcomer(options);
        UseLargePages();
        return options.IsCareer ? PlayCareers(options) : PlayLevels(options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
