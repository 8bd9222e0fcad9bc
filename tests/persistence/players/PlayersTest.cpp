/*
 * Checks the player's profile and the leaderboards against a local game server. The fixture signs
 * a new player in before each test, because the managers work with that session. Profile changes
 * show locally before the server has decided, so the tests compare the manager's copy with what
 * the server itself returns. The leaderboard test goes on to the cache of the fetcher and to a
 * session that runs out between two requests.
 */
#include <gmock/gmock.h>

#include "framework/Realtime.h"
#include "persistence/players/GeoIp.h"
#include "persistence/players/LeaderboardFetcher.h"
#include "persistence/players/LeaderboardManager.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Owned.h"
#include "platform/system/Preferences.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// A new player on the local game server.
class PlayersTest : public testing::Test {
protected:
    PlayersTest() {
        server->StartServer();
        Await(tasks::Until([&] { return server->IsUserAuthenticated(); }));
    }
    ~PlayersTest() override {
        server->StopServer();
        // The members are destroyed after this body, so the server object and the log still exist
        // while the engine is reset.
        Engine::Reset();
    }
    // Asks the server rather than the manager, whose copy may hold a name that isn't accepted yet.
    // A missing name comes back as "".
    std::string NameOnServer() {
        const auto answer = Await(server->Client().GetPlayerProfileAsync(GetPlayerProfileReq()));
        return answer->PlayerProfile->DisplayName.value_or("");
    }
    // Gives up silently after 100 requests, so a name that never comes shows in the expectations
    // of the caller.
    void AwaitName() {
        for (int tries = 0; tries < 100 && NameOnServer().empty();) ++tries;
    }

    Ref<NakamaServer> server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    LogCapture log;
};

TEST_F(PlayersTest, NewPlayersGetANameAndTheFlagOfTheirCountry) {
    const auto countries = Assets::Load<GeoIpSettings>("persistence/GeoIp");
    // Set before the manager exists, because the manager looks the country up without being asked.
    countries->Answer = {"success", "", "FR"};
    const auto profiles = MakeOwned<PlayerProfileManager>(server);
    AwaitName();
    EXPECT_THAT(*profiles->PlayerProfile()->DisplayName, testing::MatchesRegex("Player_[0-9]+"));
    EXPECT_EQ(NameOnServer(), profiles->PlayerProfile()->DisplayName);
    EXPECT_EQ(profiles->PlayerProfile()->CountryCode, "FR");

    // The country is looked up once a day, and replaces the old one.
    PlayerData moved = *profiles->PlayerProfile();
    moved.CountryCode = "DE";
    EXPECT_EQ(Await(profiles->UpdatePlayerProfile(moved)), "");
    const auto reload = [&] {
        bool isLoaded = false;
        // Connected before the reload starts, so that its event can't be missed, and disconnected
        // when the lambda returns.
        const ScopedConnection loaded = profiles->OnProfileLoaded.Add([&](const auto&) { isLoaded = true; });
        profiles->ReloadProfile();
        Await(tasks::Until([&] { return isLoaded; }));
        return *profiles->PlayerProfile()->CountryCode;
    };
    EXPECT_EQ(reload(), "DE");
    const std::int64_t now = Realtime::UtcNow().ToUnixSeconds();
    // 86,400 seconds are one day, so the last check is now old enough for a new one and FR
    // replaces DE. The reload before it still found a recent check and kept DE.
    Preferences::SetText("LastCountryCheckTimestamp", std::to_string(now - 86'400));
    EXPECT_EQ(reload(), "FR");
}

TEST_F(PlayersTest, AChangeShowsAtOnceAndIsTakenBackWhenItIsRefused) {
    const auto profiles = MakeOwned<PlayerProfileManager>(server);
    AwaitName();
    PlayerData profile = *profiles->PlayerProfile();
    profile.DisplayName = "Ada";
    profile.FrameID = "gold";
    EXPECT_EQ(Await(profiles->UpdatePlayerProfile(profile)), "");
    EXPECT_EQ(Await(server->Client().GetPlayerProfileAsync(GetPlayerProfileReq()))->PlayerProfile->FrameID,
              "gold");

    // The 200 characters show until the refusal arrives, then "Ada" returns. For the blank name
    // only the error and the return to "Ada" are checked.
    for (const auto& [name, error] : std::vector<std::pair<std::string, std::string>>{
             {std::string(200, 'x'), "INVALID_DISPLAY_NAME"}, {" ", "DisplayName cannot be null or empty"}}) {
        profile.DisplayName = name;
        const auto update = profiles->UpdatePlayerProfile(profile);
        if (name != " ") EXPECT_EQ(profiles->PlayerProfile()->DisplayName, name);
        EXPECT_EQ(Await(update), error);
        EXPECT_EQ(profiles->PlayerProfile()->DisplayName, "Ada");
    }
}

TEST_F(PlayersTest, OfSeveralChangesAtOnceTheLastThatTheServerTakesStays) {
    const auto profiles = MakeOwned<PlayerProfileManager>(server);
    AwaitName();
    const std::string own = *profiles->PlayerProfile()->DisplayName, bad(200, 'x');
    // The cases run on one account, so each starts with the name the last one left; own is
    // expected just in the first. With {"Eve", bad} the refusal has to fall back to "Eve", not to
    // the "Ada" from before.
    const std::vector<std::pair<std::vector<std::string>, std::string>> cases{
        {{bad, bad}, own}, {{bad, "Ada"}, "Ada"}, {{"Eve", bad}, "Eve"}, {{bad, "Ada", bad}, "Ada"}};
    for (const auto& [names, left] : cases) {
        std::vector<Task<std::string>> updates;
        for (const std::string& name : names) {
            PlayerData profile = *profiles->PlayerProfile();
            profile.DisplayName = name;
            // The updates are all under way before one is awaited, so a later one starts from a
            // profile whose name may still be refused.
            updates.push_back(profiles->UpdatePlayerProfile(profile));
        }
        for (const auto& update : updates) Await(update);
        EXPECT_EQ(profiles->PlayerProfile()->DisplayName, left);
        EXPECT_EQ(NameOnServer(), left);
    }
}

TEST_F(PlayersTest, LeaderboardsShowTheBestAndThePlayer) {
    const auto leaderboards = MakeOwned<LeaderboardManager>(server);
    const auto fetcher =
        std::make_unique<LeaderboardFetcher>(leaderboards.get(), LeaderboardSettings{"bosses", 3});
    EXPECT_THROW(Await(fetcher->GetLocalPlayerDataAsync()), Error);  // the player has no score yet

    // The 0 is recorded as a score of 1, while the 7 further down stays 7.
    EXPECT_EQ(Await(leaderboards->SetPersonalLeaderboardRecord(0, "bosses")).Score, 1);
    EXPECT_EQ(Await(fetcher->GetLocalPlayerDataAsync()).UserId, server->UserId());
    // The second request starts while the first is still open, and both have to get the entries.
    const auto first = fetcher->GetPlayerDataAsync(), second = fetcher->GetPlayerDataAsync();
    ASSERT_EQ(Await(first).size(), 1u);
    EXPECT_EQ(Await(second)[0].Points, 1);

    Await(leaderboards->SetPersonalLeaderboardRecord(7, "bosses"));
    EXPECT_EQ(Await(fetcher->GetPlayerDataAsync())[0].Points, 1);  // cached until the next update
    Await(fetcher->FetchTopAsync());
    EXPECT_EQ(fetcher->Entries()[0].Points, 7);

    // The time is computed once, before the replacement, so the clock stands still three days
    // ahead and the session has run out.
    Clock::ReplaceUtc([later = Clock::UtcNow() + TimeSpan::FromDays(3)] { return later; });
    const double askedAt = Clock::UnscaledTime();
    EXPECT_EQ(Await(fetcher->GetLocalPlayerDataAsync()).Points, 7) << "the session was over";
    EXPECT_LT(Clock::UnscaledTime() - askedAt, 5) << "the new one is there long since";
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
