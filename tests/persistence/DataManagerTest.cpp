/*
 * Checks that two small records survive restarts, damaged files, lost sessions and wrong answers
 * of the server. The fixture's Start() drops the manager and loads a new one through the same
 * server object, so a test saves values, commits or sends them, does some harm and starts again.
 * The records can come back from the files in the device's folder or from the server, and many
 * tests take one of these away to see that the other is enough. The network switch and the
 * server's address outlive a test, so whoever changes them sets them back.
 */
#include "persistence/DataManager.h"

#include <gmock/gmock.h>

#include <atomic>

#include "persistence/local/LocalValues.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Base64.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"
#include "platform/system/ProtectedStore.h"
#include "server_client/NakamaSession.h"
#include "server_client/local/LocalGameServer.h"
#include "server_client/messages/Storage.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {

class Purse : public ServerBaseData {
    DESCRIBED_CLASS(Purse, ServerBaseData)
public:
    // Not zero, so that a record that was never saved can be told from one whose value was lost.
    int Coins = 5;
    std::vector<std::string> Owned;
};
DESCRIBE(Purse, Coins, Owned)

class Road : public ServerBaseData {
    DESCRIBED_CLASS(Road, ServerBaseData)
public:
    int Steps = 0;
};
DESCRIBE(Road, Steps)

namespace {

class DataManagerTest : public testing::Test {
protected:
    DataManagerTest() { Start(); }
    // Members are destroyed in reverse order, so without this the log capture would be gone before
    // the manager.
    ~DataManagerTest() override { data.reset(); }

    // Loads everything, like a new start of the game.
    void Start() {
        data.reset();
        server->StartServer();
        bool isSignedIn = false;
        // The callback writes to a local variable, so Start() must not return before it has been
        // called. Tests also start without a network, and so they rely on this event coming then
        // as well.
        server->SubscribeOnInitFinishedEvent([&] { isSignedIn = true; });
        Await(tasks::Until([&] { return isSignedIn; }));
        data = std::make_shared<DataManager>(server);
        data->AddDataToSystem<Purse>();
        data->AddDataToSystem<Road>();
        Await(data->LoadAll(15));
    }
    int Coins() const { return data->GetData<Purse>()->Coins; }
    int Steps() const { return data->GetData<Road>()->Steps; }
    void Save(int coins, int steps) {
        data->GetData<Purse>()->Coins = coins;
        data->GetData<Purse>()->Save();
        data->GetData<Road>()->Steps = steps;
        data->GetData<Road>()->Save();
    }
    // With an empty name this is the device's folder itself, which tests delete to leave only the
    // server's copy.
    Files::Path FileOf(const std::string& name) const {
        return "NakamaLocal_" + server->DeviceId() + "/" + name;
    }

    Ref<NakamaServer> server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    std::shared_ptr<DataManager> data;
    LogCapture log;
};

TEST_F(DataManagerTest, KeepsWhatWasSavedAndSendsIt) {
    EXPECT_EQ(Coins(), 5);
    Save(100, 7);
    EXPECT_TRUE(Await(data->SavePendingData()));
    // The mirror file holds the record as compact JSON in Base64.
    EXPECT_EQ(DecodeBase64(*Files::Read(FileOf("Purse.data"))), R"({"Coins":100,"Owned":[]})");
    Start();
    EXPECT_EQ(Coins(), 100);
    EXPECT_EQ(Steps(), 7);

    EXPECT_TRUE(Await(data->SendPendingData()));
    data.reset();
    Files::DeleteFolder(FileOf(""));  // now only the server has the records
    Start();
    EXPECT_EQ(Coins(), 100);
    EXPECT_EQ(Steps(), 7);
}

// Whatever is damaged, the values on the server are used, and the damaged file is kept.
TEST_F(DataManagerTest, TakesTheServersCopyForADamagedFile) {
    Save(100, 7);
    ASSERT_TRUE(Await(data->SendPendingData()));
    for (const char* damage : {"", "bnVsbA==", "###", "eyJDb2lucyI6"}) {
        // Each round writes good files again before it damages one. The manager goes before the
        // damage is done, so that the new one is the first to meet it.
        ASSERT_TRUE(data->SavePendingDataNow());
        data.reset();
        Files::Write(FileOf("Purse.data"), damage);
        log.Clear();
        Start();
        EXPECT_EQ(Coins(), 100) << damage;
        EXPECT_EQ(Steps(), 7) << damage;
    }
}

TEST_F(DataManagerTest, ASessionThatHasRunOutCostsNothingAndIsNoError) {
    Save(100, 7);
    ASSERT_TRUE(Await(data->SendPendingData()));
    data.reset();
    Files::DeleteFolder(FileOf(""));
    // One more letter makes a token that differs from the session's own. The folder is gone, so
    // 100 coins can only come back if the start gets past this token and signs in to the same
    // account.
    const std::string unknownToken = server->Client().Session()->Token + "x";
    ProtectedStore::Set("nakama.token", unknownToken);
    Start();
    EXPECT_EQ(Coins(), 100);

    // Now the session is replaced while the game runs. The first send fails, but it must lead to a
    // new sign-in and leave the 200 coins pending, so that the second send delivers them.
    server->Client().AssignSession(NakamaSession::Restore(unknownToken));
    Save(200, 7);
    EXPECT_FALSE(Await(data->SendPendingData()));
    Await(tasks::Until([&] { return server->IsUserAuthenticated(); }));
    EXPECT_TRUE(Await(data->SendPendingData()));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// The player leaves the game, or closes it, while it still waits for the server.
TEST_F(DataManagerTest, APauseBeforeTheRecordsAreReadCostsNothing) {
    Device::SetInternetReachable(false);
    Save(100, 7);
    ASSERT_TRUE(data->SavePendingDataNow());
    data.reset();
    // This manager has no records added and LoadAll() isn't called, so its save comes before
    // anything was read. It must not put empty records in the place of the 100 coins and 7 steps.
    data = std::make_shared<DataManager>(server);
    LocalValues::SetInt("Starts", 1);
    data->SavePendingDataNow();
    Start();
    EXPECT_EQ(Coins(), 100);
    EXPECT_EQ(Steps(), 7);
    Device::SetInternetReachable(true);
}

// Quests, for example. The game may be closed before the next account has saved anything.
TEST_F(DataManagerTest, ALogoutKeepsTheValuesOfTheDevice) {
    // Acts like the end of the process: the manager goes first, as it uses the server, and then
    // the engine and the server object are made anew.
    const auto close = [&] {
        data.reset();
        server->StopServer();
        Engine::Reset();
        server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    };
    LocalValues::SetInt("Quests", 3);
    for (const bool isClosedAtOnce : {false, true}) {
        data->ClearData();
        server->ClearUserData();
        if (isClosedAtOnce) close();
        for (int start = 0; start < 3; ++start) {
            Start();
            EXPECT_EQ(LocalValues::GetInt("Quests"), 3) << isClosedAtOnce << start;
            // The last start stays open, because the next round calls ClearData() on the manager,
            // which would be null after close().
            if (start < 2) close();
        }
    }
}

// Without a server, each file's values are also in another one.
TEST_F(DataManagerTest, NoSingleDamagedFileCostsAnything) {
    Device::SetInternetReachable(false);
    Save(100, 7);
    for (const Files::Path& file : {FileOf("Journal.json"), FileOf("Purse.data"), FileOf("Road.data"),
                                    Files::Path("preferences.json"), Files::Path("protected.json")}) {
        // Every round damages one file only, so all of them have to be whole again first. The
        // preferences are flushed before the damage and reloaded after it, so that the start works
        // with the damaged text and not with values still in memory.
        ASSERT_TRUE(data->SavePendingDataNow());
        data.reset();
        Preferences::Flush();
        Files::Write(file, "#");
        Preferences::Reload();
        Start();
        EXPECT_EQ(Coins(), 100) << file;
        EXPECT_EQ(Steps(), 7) << file;
    }
    Device::SetInternetReachable(true);
}

// The preferences have the id that leads to the journal. The mirror files are still there.
TEST_F(DataManagerTest, DamagedPreferencesAndADamagedJournalCostNothing) {
    Device::SetInternetReachable(false);
    Save(100, 7);
    ASSERT_TRUE(data->SavePendingDataNow());
    data.reset();
    Preferences::Flush();
    // Here three files are lost at once, and only Purse.data and Road.data can still give the
    // values.
    for (const Files::Path& file :
         {FileOf("Journal.json"), Files::Path("preferences.json"), Files::Path("protected.json")})
        Files::Write(file, "#");
    Preferences::Reload();
    Start();
    EXPECT_EQ(Coins(), 100);
    EXPECT_EQ(Steps(), 7);
    Device::SetInternetReachable(true);
}

TEST_F(DataManagerTest, WhatCanOnlyPartlyBeReadIsSetAsideOnce) {
    Save(100, 7);
    ASSERT_TRUE(data->SavePendingDataNow());
    data.reset();
    // Without the journal the mirror file has to be read. Its Coins is a text where a number
    // belongs, while Owned can be used.
    Files::Delete(FileOf("Journal.json"));
    Files::Write(FileOf("Purse.data"), EncodeBase64(R"({"Coins":"many","Owned":["hat"]})"));
    Start();
    EXPECT_THAT(data->GetData<Purse>()->Owned, testing::ElementsAre("hat"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Purse.data"));
    log.Clear();
    Start();
    EXPECT_THAT(data->GetData<Purse>()->Owned, testing::ElementsAre("hat"));
    // The second start finds the hat without an error, so the first one must have replaced the
    // damaged text with what it could read.
    EXPECT_FALSE(log.Contains(LogLevel::Error, "Purse.data"));
}

// An answer with the records of another player is ignored.
TEST_F(DataManagerTest, WrongAnswersOfTheServerCostNothing) {
    LocalGameServer game("server.json");
    // The handler refers to these variables, so they are declared before the server and outlive
    // it. They are atomic because the test changes them while requests may be answered.
    std::atomic<const char*> read = nullptr, written = nullptr;  // answers in place of the true ones
    std::atomic<int> writes = 0;
    const LoopbackServer confused([&, answer = game.OverHttp()](const LoopbackServer::Request& request) {
        const bool isWrite = request.Method() == "PUT";
        // Only the storage address gets wrong answers, one kind for writing and one for reading.
        // Null lets the request through to the real game server.
        const char* wrong = request.Target() == "/v2/storage" ? (isWrite ? written : read).load() : nullptr;
        if (!wrong) return answer(request);
        writes += isWrite;
        // A text that begins with a brace goes out as a success, so its content has to be judged.
        // Anything else, such as the HTML page, comes with a 503.
        return std::optional(LoopbackServer::Answer(*wrong == '{' ? "200 OK" : "503 Busy", wrong));
    });
    NakamaServer::UseAddress(confused.Url(""));
    server->ClearUserData();
    Start();
    Save(97, 7);
    ASSERT_TRUE(Await(data->SendPendingData()));
    for (const char* wrong :
         {R"({"objects":[{"key":"Purse","user_id":"somebody","value":"{\"Coins\":7}","version":"9"}]})",
          R"({"objects":[{"key":"Purse","version":"9"}]})", R"({"objects":[{"version":"9"}]})"}) {
        read = wrong;
        Start();
        EXPECT_EQ(Coins(), 97) << wrong;
    }
    read = nullptr;
    Save(98, 7);
    // The first answer acknowledges a version without saying of which record. Neither may count as
    // delivered, and each send may try only once. The 98 coins stay pending until the true answers
    // are back.
    for (const char* wrong : {R"({"acks":[{"version":"9"}]})", "<html>"}) {
        written = wrong;
        writes = 0;
        EXPECT_FALSE(Await(data->SendPendingData()));
        EXPECT_EQ(writes, 1);
    }
    written = nullptr;
    EXPECT_TRUE(Await(data->SendPendingData()));
    EXPECT_EQ(Coins(), 98);
    data.reset();
    Files::DeleteFolder(FileOf(""));  // a device that has seen no version yet
    // This answer has neither a version nor a user, and must still be accepted for the value it
    // brings.
    read = R"({"objects":[{"key":"Purse","value":"{\"Coins\":98}"}]})";
    Start();
    EXPECT_EQ(Coins(), 98);
    // Nothing may call the loopback server any more when it is destroyed at the end of this test.
    data.reset();
    server->StopServer();
    NakamaServer::UseAddress("");
}

// The player's last two requests wait for each other when the game ends.
TEST_F(DataManagerTest, NothingCallsADataManagerThatHasGone) {
    Save(100, 7);
    const Task<bool> first = data->SendPendingData(), second = data->SendPendingData();
    bool isAsked = false;
    // It is set after both sends have begun, so only a later step of theirs could call it. Both
    // tasks must still end, or the waits below would never return.
    data->CanReplace = [&] { return isAsked = true; };
    data.reset();
    Await(first);
    Await(second);
    EXPECT_FALSE(isAsked);
}

TEST_F(DataManagerTest, KeepsItsOwnCopyWhenTheServersIsDamaged) {
    Save(100, 7);
    ASSERT_TRUE(Await(data->SendPendingData()));
    const ReadStorageObjectsRequest request{{{"PlayerData", "Purse", server->UserId()}}};
    const auto copy = [&] { return Await(server->Client().ReadStorageObjectsAsync(request))->Objects.at(0); };
    const StorageObject seen = copy();
    // The write names the version just read, so the server takes it as the next one. The manager
    // then meets a newer copy that is a list instead of a record, keeps its 100 coins and sends
    // them again.
    Await(server->Client().WriteStorageObjectsAsync(
        WriteStorageObjectsRequest{{{seen.Collection, seen.Key, "[]", seen.Version}}}));
    Start();
    EXPECT_EQ(Coins(), 100);
    EXPECT_TRUE(Await(data->SendPendingData()));
    EXPECT_EQ(copy().Value, seen.Value);
}

}  // namespace
}  // namespace ombrik
