// Plays whole runs of the game as its players do, and says how they went: tools/playtest --help

#include <fmt/format.h>

#include "platform/core/Log.h"
#include "playtest/LevelRuns.h"

int main(int count, char** values) {
    using namespace ombrik;
    try {
        Log::SetPrintedLevel(LogLevel::Exception);
        return PlayLevels(PlaytestOptions::Read(count, values));
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
