/*
 * Exercises the in-process game server from the outside: a NakamaHttpClient made with the "local"
 * scheme sends requests, and the tests check its answers, refusal codes and stored files. The
 * clients reach one shared server whose state lives in the "server" folder, so two clients in a
 * test see each other's accounts and data. Most checks follow the same path: sign in by device,
 * send requests through Await or RefusalOf, then read back through the same or another client.
 * Clock and LocalGameServer::GameTime are program-wide settings that some tests replace, and the
 * order of the steps within a test matters because later expectations build on the accounts made
 * before.
 */
#include "server_client/local/LocalGameServer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/JsonReader.h"
#include "server_client/local/ServerContent.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Diagnostics.h"
#include "server_client/messages/Leaderboards.h"
#include "server_client/messages/LiveFeatures.h"
#include "server_client/messages/Storage.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum GrpcStatusCode;

class LocalGameServerTest : public testing::Test {
protected:
    LocalGameServerTest() { Engine::Reset(); }

    // The default key is the one the server accepts; a test passes another to see the refusal. The
    // nullptr means that nobody is told when a session is refused.
    static NakamaHttpClient NewClient(const char* key = "ombrik-local") {
        return NakamaHttpClient("local", "", 0, key, nullptr, true, 15, "1.2", "Linux");
    }
    // The first call with a device id creates an account, and later calls sign in to the same one.
    // Session()->Created tells the two apart.
    static NakamaHttpClient SignedIn(const char* device) {
        NakamaHttpClient client = NewClient();
        Await(client.AuthenticateDeviceAsync(AuthenticateDeviceRequest{.Account = AccountDevice{device}}));
        return client;
    }
    // Gives no version, so the write replaces whatever is stored under "Level".
    static void Write(NakamaHttpClient& client, const char* value) {
        Await(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{{{"PlayerData", "Level", value}}}));
    }
    // An object that doesn't exist is missing from the result, so callers check for an empty list
    // before they use the first element. The userId names the owner, who may be somebody other
    // than the client.
    static std::vector<StorageObject> Read(NakamaHttpClient& client, const std::string& key,
                                           const std::string& userId) {
        return Await(client.ReadStorageObjectsAsync(ReadStorageObjectsRequest{{{"PlayerData", key, userId}}}))
            ->Objects;
    }
    static std::string Level(NakamaHttpClient& client) {
        const auto objects = Read(client, "Level", client.Session()->UserId);
        return objects.empty() ? "none" : *objects[0].Value;
    }
    // As if the program was closed and started again.
    static void Restart() { Engine::Reset(); }
};

TEST_F(LocalGameServerTest, KeepsAccountsAndSessionsAcrossRuns) {
    NakamaHttpClient client = SignedIn("one");
    Write(client, "7");
    Restart();
    // The client still holds the token from before the restart, so this needs both the session and
    // the object to have been read back from the file.
    EXPECT_EQ(Level(client), "7");
    NakamaHttpClient again = SignedIn("one");
    EXPECT_EQ(again.Session()->UserId, client.Session()->UserId);
    NakamaHttpClient other = SignedIn("two");
    EXPECT_EQ(Level(other), "none");

    // Sets the clock 25 hours ahead and stops it there. The session has run out by then, on the
    // client and on the server, but the account and its data have not.
    Clock::ReplaceUtc([now = Clock::UtcNow() + TimeSpan::FromHours(25)] { return now; });
    EXPECT_TRUE(client.Session()->IsExpired());
    EXPECT_EQ(RefusalOf(client.GetAccountAsync()), UNAUTHENTICATED);
    // Level needs an lvalue, and SignedIn returns a temporary; the dereferenced pointer gives one
    // that lives until the end of the statement.
    EXPECT_EQ(Level(*std::make_unique<NakamaHttpClient>(SignedIn("one"))), "7");
}

TEST_F(LocalGameServerTest, SetsADamagedFileAside) {
    // A single brace is JSON that breaks off. The server must start with no accounts instead of
    // failing, hence Created in the next check.
    Files::Write("server/State.json", "{");
    LogCapture log;
    EXPECT_TRUE(SignedIn("one").Session()->Created);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "damaged"));
    // The damaged file is kept under another name beside the new State.json, which makes two
    // files.
    EXPECT_EQ(Files::List("server").size(), 2u);
}

TEST_F(LocalGameServerTest, DoesNothingThatItCannotKeep) {
    LogCapture log;
    EXPECT_TRUE(SignedIn("two").Session()->Created);
    Files::DeleteFolder("server");
    // With a file called "server" in the way, the folder can't be made again and saving the state
    // must fail.
    Files::Write("server", "a file where the folder should be");
    NakamaHttpClient client = NewClient();
    const AuthenticateDeviceRequest login{.Account = AccountDevice{"one"}};
    EXPECT_EQ(RefusalOf(client.AuthenticateDeviceAsync(login)), INTERNAL);
    // Clears the way, so the same login can be saved now.
    Files::Delete("server");
    // Created must be true here: if the refused login had left its account in memory, this one
    // would find it and report false.
    EXPECT_TRUE(Await(client.AuthenticateDeviceAsync(login))->Created);
    // The account "two" was saved before the folder was deleted, and there was no restart, so the
    // server still knows it from memory.
    EXPECT_FALSE(SignedIn("two").Session()->Created);
}

TEST_F(LocalGameServerTest, LetsOnlyThoseInWhoShowWhatTheyNeed) {
    const AuthenticateEmailRequest login{.Account = AccountEmail{"a@b", "secret"}, .Create = false};
    // A wrong key is refused even for a request that needs no session.
    EXPECT_EQ(RefusalOf(NewClient("wrong").VersionAsync()), UNAUTHENTICATED);
    // This has to come before the account is created below; with Create off, an unknown address is
    // NOT_FOUND and no account is made.
    EXPECT_EQ(RefusalOf(NewClient().AuthenticateEmailAsync(login)), NOT_FOUND);
    EXPECT_EQ(
        RefusalOf(NewClient().AuthenticateEmailAsync(AuthenticateEmailRequest{AccountEmail{"a@b", ""}})),
        INVALID_ARGUMENT);
    // Leaves out Create, which by default makes the account that the following logins use.
    EXPECT_EQ(RefusalOf(NewClient().AuthenticateEmailAsync(AuthenticateEmailRequest{login.Account})), OK);
    EXPECT_EQ(RefusalOf(NewClient().AuthenticateEmailAsync(login)), OK);
    // Unlike the address, the password must match in upper and lower case.
    EXPECT_EQ(RefusalOf(NewClient().AuthenticateEmailAsync(
                  AuthenticateEmailRequest{AccountEmail{"a@b", "Secret"}})),
              UNAUTHENTICATED);

    // Upper and lower case don't matter in addresses, neither for a login nor for a link.
    const AuthenticateEmailRequest shouted{AccountEmail{"A@B", "secret"}, false};
    EXPECT_EQ(RefusalOf(NewClient().AuthenticateEmailAsync(shouted)), OK);
    NakamaHttpClient another = SignedIn("another device");
    EXPECT_EQ(RefusalOf(another.LinkEmailAsync(shouted.Account)), ALREADY_EXISTS);

    // The file contains nothing with which anybody could sign in.
    NakamaHttpClient client = SignedIn("a device");
    Await(client.LinkAppleAsync(AccountApple{"an apple token"}));
    const std::string file = *Files::Read("server/State.json");
    // Looks for each text anywhere in the file: the password, the device id, the beginning of the
    // Apple token and the session token.
    for (const std::string& secret :
         {std::string("secret"), std::string("a device"), std::string("an apple"), client.Session()->Token}) {
        EXPECT_EQ(file.find(secret), file.npos) << secret;
    }
}

TEST_F(LocalGameServerTest, LinksAndMergesAccounts) {
    NakamaHttpClient first = SignedIn("one");
    Write(first, "1");
    NakamaHttpClient second = SignedIn("two");
    Write(second, "2");
    // Linking an identity that the account already has succeeds again, so a client may repeat the
    // request.
    for (int i = 0; i < 2; ++i)
        Await(second.LinkAppleAsync(AccountApple{"apple"}));  // an answer may get lost
    // The same identity can't belong to two accounts, so the other account is refused.
    EXPECT_EQ(RefusalOf(first.LinkAppleAsync(AccountApple{"apple"})), ALREADY_EXISTS);

    // The remaining account keeps its data and gets the identities of the other one, whose sessions end.
    Await(first.MergeAccountAsync(MergeAccountRequest{second.Session()->Token}));
    EXPECT_EQ(RefusalOf(second.GetAccountAsync()), UNAUTHENTICATED);
    // Both ways into the second account must now lead to the first. SignedIn would create a new
    // account if the device had not moved, and the user id would differ.
    for (const bool byApple : {true, false}) {
        NakamaHttpClient client = NewClient();
        if (byApple)
            Await(client.AuthenticateAppleAsync(AuthenticateAppleRequest{AccountApple{"apple"}, false}));
        else
            client = SignedIn("two");
        EXPECT_EQ(client.Session()->UserId, first.Session()->UserId);
    }
    // Both accounts had a "Level"; the "1" of the remaining one wins over the "2" of the merged
    // one.
    EXPECT_EQ(Level(first), "1");

    Await(first.UnlinkAppleAsync(AccountApple{""}));
    EXPECT_EQ(
        RefusalOf(NewClient().AuthenticateAppleAsync(AuthenticateAppleRequest{AccountApple{"apple"}, false})),
        NOT_FOUND);
    // The device "two" came with the merge and can go while "one" remains. Removing "one" as well
    // would leave the account without any identity, so that is refused.
    EXPECT_EQ(RefusalOf(first.UnlinkDeviceAsync(AccountDevice{"two"})), OK);
    EXPECT_EQ(RefusalOf(first.UnlinkDeviceAsync(AccountDevice{"one"})), FAILED_PRECONDITION);

    Await(first.DeleteAccountAsync(DeleteAccountRequest()));
    EXPECT_EQ(RefusalOf(first.GetAccountAsync()), UNAUTHENTICATED);
    // Deleting the account also frees its device id, which now creates a new account.
    EXPECT_TRUE(SignedIn("one").Session()->Created);
}

TEST_F(LocalGameServerTest, KeepsVersionsAndPrivacyOfObjects) {
    NakamaHttpClient client = SignedIn("one");
    const std::string userId = client.Session()->UserId;
    // Sends both objects in one request, "Other" first, each with the version that the caller
    // believes to be current. The value stays "1" throughout.
    const auto write = [&](const char* level, const char* other) {
        return RefusalOf(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{
            {{"PlayerData", "Other", "1", other}, {"PlayerData", "Level", "1", level}}}));
    };
    // Neither object exists yet, so an unknown version doesn't stand in the way of the write.
    EXPECT_EQ(write("", "a version from before the server lost its file"), OK);
    const std::string level = *Read(client, "Level", userId)[0].Version;
    const std::string other = *Read(client, "Other", userId)[0].Version;
    // The version for "Other" is right but the one for "Level" isn't. One wrong version refuses
    // the whole request, so "Other" must keep its version although it comes first.
    EXPECT_EQ(write("", other.c_str()), INVALID_ARGUMENT);
    EXPECT_EQ(Read(client, "Other", userId)[0].Version, other) << "a refused write has changed something";
    EXPECT_EQ(write(level.c_str(), other.c_str()), OK);
    // The version changes with each accepted write, even though the value "1" is the same as
    // before.
    EXPECT_NE(Read(client, "Level", userId)[0].Version, level);

    NakamaHttpClient stranger = SignedIn("two");
    EXPECT_EQ(RefusalOf(stranger.ReadStorageObjectsAsync(
                  ReadStorageObjectsRequest{{{"PlayerData", "Level", userId}}})),
              PERMISSION_DENIED);
    // Others may ask for "SharedData": there is none yet, so the answer is empty and not a refusal
    // as for "Level".
    EXPECT_THAT(Read(stranger, "SharedData", userId), IsEmpty());

    // Keys that look the same can be different, and "A/B" + "C" isn't "A" + "B/C".
    for (const auto& [collection, key] :
         {std::pair("Notes", "\u00e9"), {"Notes", "e\u0301"}, {"A/B", "C"}, {"A", "B/C"}}) {
        Await(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{{{collection, key, key, ""}}}));
    }
    // If the server treated the two spellings of the letter as one key, the second write would
    // have replaced this value or been refused.
    const auto composed =
        Await(client.ReadStorageObjectsAsync(ReadStorageObjectsRequest{{{"Notes", "\u00e9"}}}));
    EXPECT_EQ(composed->Objects[0].Value, "\u00e9");

    const auto copy =
        Await(client.CreateAccountTemplateDebugAsync(CreateAccountTemplateDebugReq{"name", userId}));
    // Restoring the template puts the copied objects into the stranger's account, which had no
    // "Level" of its own.
    Await(stranger.RestoreAccountTemplateDebugAsync(
        RestoreAccountTemplateDebugReq{copy->TemplateId, stranger.Session()->UserId}));
    EXPECT_EQ(Level(stranger), "1");
}

TEST_F(LocalGameServerTest, RanksThePlayerAmongOthers) {
    NakamaHttpClient client = SignedIn("one");
    const std::string userId = client.Session()->UserId;
    const std::string board = "boss_killed_leaderboard";
    const ListLeaderboardRecordsAroundOwnerRequest me{board, 1, userId};
    // A player without a score has no place on the board, and that is an empty list, not an error.
    EXPECT_THAT(Await(client.ListLeaderboardPlayerDataRecordsAroundOwnerAsync(me))->Records, IsEmpty());

    // The board has other players before anybody has written a score: at least three, sorted from
    // the highest.
    const auto top = Await(client.ListLeaderboardPlayerDataRecordsAsync(
        ListLeaderboardRecordsRequest{{userId}, board, "desc", 3, 0}));
    ASSERT_EQ(top->Records.size(), 3u);
    const PlayerData second = *top->Records[1].PlayerData;
    EXPECT_EQ(second.PositionInRanking, 2);
    EXPECT_FALSE(Read(client, "SharedData", *second.UserId).empty());

    // The same score as the second player's, but reached later.
    Await(client.UpdatePlayerProfileAsync(UpdatePlayerProfileReq{.DisplayName = "Me", .CountryCode = "FR"}));
    // Ties go to whoever got there first, so equal points put this player behind the second, at
    // rank 3.
    const auto record =
        Await(client.WriteLeaderboardRecordAsync(WriteLeaderboardRecordRequest{board, second.Points}));
    EXPECT_EQ(record->Rank, 3);
    // A later score of 1 doesn't replace the better one; the record below still shows
    // second.Points.
    Await(client.WriteLeaderboardRecordAsync(WriteLeaderboardRecordRequest{board, 1}));
    const auto around = Await(client.ListLeaderboardPlayerDataRecordsAroundOwnerAsync(me));
    ASSERT_EQ(around->Records.size(), 1u);
    EXPECT_EQ(around->Records[0].PlayerData->DisplayName, "Me");
    EXPECT_EQ(around->Records[0].PlayerData->Points, second.Points);
    // Two writes by one player add one record to the total.
    EXPECT_EQ(around->Total, top->Total + 1);
    EXPECT_EQ(Await(client.GetPlayerProfileAsync(GetPlayerProfileReq()))->PlayerProfile->PositionInRanking,
              3);
}

TEST_F(LocalGameServerTest, AnswersForTheIdInThePathWhateverTheQuerySays) {
    const NakamaHttpClient client = SignedIn("one");
    // Calls the server directly to send a query that repeats the name of the path's id. The token
    // comes from the client's session, which this same server issued.
    const HttpResponse answer = LocalGameServer::Shared().Handle(
        {.Method = "PUT",
         .Url = "/v2/account/associate_tesker_id/mine?id=other&id=third",
         .Headers = {{"Authorization", "Bearer " + client.Session()->Token}}},
        Clock::UtcNow());
    EXPECT_THAT(answer.Body,
                testing::AllOf(testing::HasSubstr("mine"), testing::Not(testing::HasSubstr("other"))));
}

TEST_F(LocalGameServerTest, KeepsWhatIsSentWhileTheGameEnds) {
    NakamaHttpClient client = SignedIn("one");
    const WriteStorageObjectsRequest write{{{"PlayerData", "Level", "7"}}};
    // The write starts while the engine is shutting down and nobody waits for its task.
    // Engine::End must not lose it.
    Engine::Quitting().Add([&] { client.WriteStorageObjectsAsync(write).Forget(); });
    Engine::End();
    EXPECT_EQ(Level(client), "7");
}

TEST_F(LocalGameServerTest, JudgesProfiles) {
    NakamaHttpClient client = SignedIn("one");
    // The first case has to succeed, since the others expect its name to remain. Then come names
    // of blanks, of characters that show nothing, of bytes that aren't UTF-8 and with a line
    // break, and last a country code in lower case.
    const std::tuple<const char*, const char*, UpdatePlayerProfileResult> cases[] = {
        {"Игрок_123", "GB_SCT", UpdatePlayerProfileResult::SUCCESS},
        {"  ", "FR", UpdatePlayerProfileResult::INVALID_DISPLAY_NAME},
        {"\u00a0\u3000\u200b", "FR", UpdatePlayerProfileResult::INVALID_DISPLAY_NAME},
        {"\xff", "FR", UpdatePlayerProfileResult::INVALID_DISPLAY_NAME},
        {"a\nb", "FR", UpdatePlayerProfileResult::INVALID_DISPLAY_NAME},
        {"Name", "fr", UpdatePlayerProfileResult::INVALID_COUNTRY_CODE},
    };
    for (const auto& [name, country, result] : cases) {
        const auto answer = Await(client.UpdatePlayerProfileAsync(
            UpdatePlayerProfileReq{.DisplayName = name, .CountryCode = country}));
        EXPECT_EQ(answer->Result, result) << name;
        // A refused update changes nothing: in the last case the name is fine, but the wrong
        // country keeps it from being stored.
        EXPECT_EQ(answer->PlayerProfile->DisplayName, "Игрок_123");
        // The account request judges names by the same rule but answers with a refusal code
        // instead of a result. It knows no country, so "Name" passes.
        EXPECT_EQ(RefusalOf(client.UpdateAccountAsync(UpdateAccountRequest{name})),
                  result == UpdatePlayerProfileResult::INVALID_DISPLAY_NAME ? INVALID_ARGUMENT : OK);
        // Puts the account name back, because the request above has changed it if it was accepted.
        Await(client.UpdateAccountAsync(UpdateAccountRequest{"Игрок_123"}));
    }
}

TEST_F(LocalGameServerTest, RunsItsFeaturesAgainAndAgain) {
    NakamaHttpClient client = NewClient();
    // Each text holds the container, the state and the seconds since the start and since the end,
    // negative while these lie ahead. The season runs 28 days without a break, and the tower 13 of
    // every 14 days. At the second time 13 days have passed: 13 * 86400 = 1123200, so tower-1 has
    // just ended (0) and tower-2 starts in a day (-86400).
    const struct {
        const char* Time;
        std::vector<std::string> Instances;
    } cases[] = {
        {"2025-01-06T00:00:31Z", {"season-1 RUNNING 1 -2419199", "tower-1 RUNNING 1 -1123199"}},
        {"2025-01-19T00:00:30Z",
         {"season-1 RUNNING 1123200 -1296000", "tower-2 ANTICIPATION -86400 -1209600",
          "tower-1 FINISHED 1123200 0"}},
        // The saves below name the season-1 and the tower-2, which therefore stay in the list.
        {"2025-02-03T00:00:29Z",
         {"season-1 RUNNING 2419199 -1", "tower-3 ANTICIPATION -1 -1123201",
          "tower-2 FINISHED 1209599 86399"}},
        {"2025-02-06T00:00:30Z",
         {"season-2 RUNNING 259200 -2160000", "season-1 FINISHED 2678400 259200",
          "tower-3 RUNNING 259200 -864000", "tower-2 FINISHED 1468800 345600"}},
    };
    // "tower-10" begins like "tower-1" but must not keep that one in the list, as the third and
    // fourth times show.
    const WriteStorageObject saves{"PlayerData", "LiveOpsSave",
                                   R"({"LiveFeatureSaves":{"season-1":{},"tower-2":{},"tower-10":{}}})"};
    for (const auto& [time, expected] : cases) {
        // The server uses the game's clock, not the device's.
        LocalGameServer::GameTime = [now = *DateTime::TryParseIso(time)] { return now; };
        client = SignedIn("one");
        std::vector<std::string> instances;
        OmbrikBattlePassGetConfigsReq wanted;
        const auto list = Await(client.FeatureInstanceListAsync(FeatureInstanceListReq()));
        for (const FeatureInstance& each : list->Instances) {
            EXPECT_EQ(each.FeatureId, "ombrik_battlepass");
            instances.push_back(fmt::format("{} {} {} {}", *each.ContainerId, NameOf(each.State),
                                            each.TimingData->StartDeltaSeconds,
                                            each.TimingData->EndDeltaSeconds));
            wanted.InstanceIds.push_back(*each.InstanceId);
        }
        EXPECT_EQ(instances, expected) << time;
        // True for the second and third times. The list of the second time is therefore still made
        // without saves, and the later ones with them.
        if (instances.size() == 3)
            Await(client.WriteStorageObjectsAsync(WriteStorageObjectsRequest{{saves}}));

        const auto configs = Await(client.OmbrikBattlePassGetConfigsAsync(wanted))->Configs;
        std::set<std::string> types;
        for (const auto& [id, config] : configs)
            types.insert(Json::Parse(*config.Config->Data).At("Type").AsString());
        // Each list has a season and a tower, so both types must turn up each time. The set sorts
        // them, which gives ElementsAre a fixed order.
        EXPECT_THAT(types, ElementsAre("main", "tower"));
    }
    // GameTime belongs to the whole program and would otherwise stay at the last time of the loop.
    LocalGameServer::GameTime = Clock::UtcNow;
}

TEST_F(LocalGameServerTest, FeaturesNeedAPeriod) {
    EXPECT_NO_THROW(ReadJson<ServerFeature>(R"({"PeriodDays": 2, "RunningDays": 1})"));
    // Neither length may be zero, and a feature can't run for longer than its period, here 2 days
    // out of 1.
    for (const char* wrong :
         {R"({"PeriodDays": 0})", R"({"RunningDays": 0})", R"({"PeriodDays": 1, "RunningDays": 2})"})
        EXPECT_THROW(ReadJson<ServerFeature>(wrong), JsonError) << wrong;
}

}  // namespace
}  // namespace ombrik
