// Simulates players whose games are killed while they buy. See tools/shopper --help.

#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "platform/core/Log.h"
#include "platform/scene/Scene.h"
#include "platform/system/CommandLine.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/CheatSettings.h"
#include "server_client/local/LocalGameServer.h"
#include "tools/shoppers/DeviceLives.h"
#include "tools/shoppers/Shopper.h"
#include "trials/Lives.h"
#include "trials/PackageStore.h"
#include "trials/Possessions.h"

namespace ombrik {
namespace {

constexpr const char* Usage =
    R"(Usage: tools/shopper [options]

Players buy, open, feed, rank up, equip, summon, learn and claim at random, and their games are killed at random moments. After
the next start they must own exactly what they had between two of these actions.

  --lives N      so many games are killed (200)
  --devices      each player has two devices, which take turns or play at the same time, are put aside, without a network or
                 killed, log out or delete the account; a life ends when both have exchanged what they have
  --seed N       other players (1)
  --offers FILE  offers what the file says, as in ./play)";

struct Options {
    int Lives = 200;
    int Seed = 1;
    bool HasTwoDevices = false;
};

// Plays one life in its own data folder. Unless it throws, it ends in Die(), either at a file
// write or at the last line when the shopper has finished. The life's number seeds both the
// choices and the clock, so the same number begins the same story.
void Live(const Files::Path& folder, int life, const LifeReport& report) {
    Random random(static_cast<std::uint64_t>(life));
    LifeClock clock(life);
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(folder);
    Preferences::Reload();
    Preferences::SetText("TimeServers", " ");  // without a network the device's clock counts, even if wrong
    CheatSettings::PlayWithoutLessons();
    report.Write("time", ClocksNow());  // the start itself can begin a new day
    // Between 1 and 150 writes. With 3, the first two observed writes pass and the third ends the
    // game. The counter is atomic, so that writes from different threads are each counted once.
    std::atomic<int> writesLeft = 1 + random.Below(150);
    // Observed before the boot scene loads, so that the game can also be killed while it starts.
    Files::Observe([&writesLeft](const Files::Path&) {
        if (--writesLeft > 0) return;
        // Gives the report of the last purchase time to be written.
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        Die();
    });
    const PackageStore packageStore;
    Scenes::Load("Boot");
    if (!Shopper::WaitFor([] { return bool(Scenes::Find("MainScene")); }))
        throw Error("The game doesn't start.");
    Shopper::Wait(60);  // until the first gears are there
    Shopper(random, report, clock).Live();
    Die();
}

}  // namespace
}  // namespace ombrik

// An exception gives 2, so that a caller can tell a run that failed to work from one that found
// losses, for which PlayOnTwoDevices() returns 1.
int main(int count, char** values) {
    try {
        ombrik::Options options;
        ombrik::CommandLine line(ombrik::Usage, count, values);
        // If Read() returns false, the program ends with 0 before a life begins.
        if (!line.Read({{"--lives", [&] { options.Lives = line.Number(); }},
                        {"--devices", [&] { options.HasTwoDevices = true; }},
                        {"--seed", [&] { options.Seed = line.Number(); }},
                        {"--offers", [&] { ombrik::LocalGameServer::OffersFile = line.File(); }}}))
            return 0;
        // With two devices Live() isn't used: the deeds and the kills are then chosen outside the
        // games, not by a count of writes.
        if (options.HasTwoDevices) return ombrik::PlayOnTwoDevices(options.Lives, options.Seed);
        return ombrik::PlayLives(options.Lives, options.Seed, ombrik::Live);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
