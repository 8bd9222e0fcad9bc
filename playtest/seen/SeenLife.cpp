/*
 * Follows one account through six chosen days and joins what the player is told and shown. Each
 * day runs in a process of its own, and only the account folder and a file of text pass from it to
 * the next step. A visit does the errands, plays four runs, does the errands again and saves.
 */
#include "playtest/seen/SeenLife.h"

#include <fmt/format.h>

#include <map>

#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Error.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/month/Errands.h"
#include "playtest/seen/CounterWatch.h"
#include "playtest/seen/Diarist.h"
#include "server_client/local/LocalGameServer.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

constexpr int Days[] = {1, 2, 3, 8, 9, 31};
constexpr int DayOfPurchases = 8;

std::string TellVisit(const std::filesystem::path& account, int day) {
    const auto now = [day] {
        // Day 8 begins seven days after this moment, and the running clock of the game is added.
        constexpr std::int64_t firstDay = 1'773'144'000;  // with the tower open
        return DateTime::FromUnixSeconds(firstDay) + TimeSpan::FromDays(day - 1) +
               TimeSpan::FromSeconds(Clock::UnscaledTime());
    };
    // Server and game share one clock, so they agree on the day.
    LocalGameServer::GameTime = now;
    PlayedGame game(account, day, {.Now = now, .Language = "EN"});
    Diarist player(game, Diarist::Interest::Popups);
    Errands errands(game, player);
    CounterWatch counters;
    // The hook that was there is copied first and still runs before the counters are read.
    game.AfterFrame = [&, watch = game.AfterFrame] {
        watch();
        counters.Look();
    };
    std::map<std::string, int> times;
    // Errands without a limit are done on each day, limited ones only on day 8, up to their limit
    // over both rounds.
    const auto isWanted = [&](const Errands::Errand& errand) {
        const int most = errand.Rules.Most;
        return !errand.Rules.AsksServer &&
               (most == 0 || (day == DayOfPurchases && times[errand.Name] < most));
    };
    const auto tell = [&](const Errands::Errand& errand) {
        ++times[errand.Name];
        player.TellHome(errand.Name + counters.Take());
    };
    player.TellHome(fmt::format("Day {}", day));
    errands.Run(isWanted, tell);
    constexpr int runs = 4;
    for (int run = 0; run < runs; ++run) {
        if (day > 1 && run == 0) player.Lose();
        player.PlayAndTell("A run");
        player.TellHome("Home" + counters.Take());
    }
    errands.Run(isWanted, tell);
    // The next day reads this account in another process, so nothing may wait unsaved.
    NakamaManager::Instance()->SavePendingDataNow();
    return player.Text();
}

}  // namespace

std::string TellLife() {
    const TemporaryFolder home;
    std::string text;
    for (const int day : Days) {
        if (!RunInProcess([&] { Files::Write(home / "told", TellVisit(home / "account", day)); }))
            throw Error(fmt::format("Day {} of a life fails.", day));
        text += Files::Read(home / "told").value();
    }
    return text;
}

}  // namespace ombrik
