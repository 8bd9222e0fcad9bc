/*
 * Plays a device, and through extra clients other devices, against a game server in the same
 * process, and checks what is left after logins, merges, logouts, deletions and lost connections.
 * Requests pass through the fixture's handler, where a test can delay them, drop them or drop the
 * answers. A change of account ends in a reload of the game, so tests wait for that before they
 * look at the gems. Purchases that a change would lose are owed to the player and delivered again
 * during later frames, which the tests collect in one string.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "common/names/ItemNames.h"
#include "persistence/OwedPurchases.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Owned.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "server_client/messages/Accounts.h"
#include "server_client/messages/Authentication.h"
#include "server_client/messages/Storage.h"
#include "start/OmbrikDataConfigurator.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {

// A record that decides when the game itself chooses between two accounts.
class Fame : public ServerBaseData {
    DESCRIBED_CLASS(Fame, ServerBaseData)
public:
    // Positive when this record has more stars: 2 against 1 gives 1. A record of another type
    // makes the cast throw std::bad_cast.
    int CompareTo(const ServerBaseData& other) const override {
        return Stars - dynamic_cast<const Fame&>(other).Stars;
    }
    // Comes from the data, so that each case can set how much the difference counts.
    int GetArbitratingWeight() const override { return Weight; }
    int Stars = 0;
    int Weight = 0;
};
DESCRIBE(Fame, Stars, Weight)

namespace {

// Answers the question about the accounts like a player.
class Player : public OmbrikDataConfigurator {
public:
    void InstallData(DataManager& data) const override {
        OmbrikDataConfigurator::InstallData(data);
        // Makes Fame one of the game's records, so that GetData finds it and it takes part in the
        // comparison of accounts.
        data.AddDataToSystem<Fame>();
    }
    // Answers within the call. With no Answer it never calls decide, as when a player closes the
    // question, and the login still has to end.
    void OpenCloudSaveSelectAccountPopUp(const ServerRecords& otherRecords,
                                         std::function<void(AccountMergeOption)> decide) const override {
        ++Questions;
        if (Answer) decide(*Answer);
    }
    std::optional<AccountMergeOption> Answer;
    mutable int Questions = 0;
};

// A server, and several devices that use it one after the other.
class AccountTest : public testing::Test {
protected:
    AccountTest() {
        // Set before the manager is created, so that its first connection already goes to this
        // server.
        NakamaServer::UseAddress(server->Url(""));
        manager = Instantiate(Assets::Load<SceneObject>("persistence/NakamaManager"))
                      ->GetComponent<NakamaManager>();
        Await(manager->StartServerAsync(player));
        manager->SetEmailCredentials("a@ombrik.example", "secret");
    }
    ~AccountTest() override {
        server.reset();  // its threads read the clock
        Engine::Reset();
        NakamaServer::UseAddress("");
        // This setting belongs to the whole process, so a test that went offline would otherwise
        // leave the next one offline.
        Device::SetInternetReachable(true);
    }

    void SetGems(double amount) {
        GetData<CurrencySave>()->GetOrCreateData(ItemNames::Diamonds).Amount = amount;
        GetData<CurrencySave>()->Save();
    }
    // A wallet without diamonds gets an entry here instead of failing, so a new account reads as
    // 0.
    double Gems() { return GetData<CurrencySave>()->GetOrCreateData(ItemNames::Diamonds).Amount; }
    // Returns at once when no reload is running. A test that expects one to begin by itself has to
    // wait for ReloadingGame() first. The credentials are set back to the a@ address each time, so
    // another address has to be set after this call.
    void AwaitReload() {
        Await(tasks::Until([] { return !NakamaManager::ReloadingGame(); }));
        manager->SetEmailCredentials("a@ombrik.example", "secret");
    }
    // Waits for the reload whether or not the login linked the account; the result tells which it
    // was.
    bool LogIn() {
        const bool isLinked = Await(manager->LogIn(ELoginType::Email));
        AwaitReload();
        return isLinked;
    }
    void LogOut() {
        Await(manager->LogOut());
        AwaitReload();
    }
    // Creates an account with that address and 900 gems, and signs in to another one with 5 gems. Something was bought on both.
    void PlayOnTwoAccounts() {
        SetGems(900);
        GetData<CurrencySave>()->NotePurchase("there", "gems");
        ASSERT_TRUE(LogIn());
        LogOut();
        SetGems(5);
        GetData<CurrencySave>()->NotePurchase("here", "gems");
    }

    LocalGameServer game{"server.json"};
    // These settings are declared before the server because its handler reads them: they exist
    // before its first request and outlive its threads.
    std::string lostRequests, lostAnswers;  // lose what is sent to addresses with this part
    std::string lateAnswers;
    // Atomic because the test changes them while a server thread is looping on them. isSlow holds
    // requests back before they are handled, isLate holds back answers to requests already
    // handled.
    std::atomic<bool> isSlow = false, isLate = false;
    std::optional<LoopbackServer> server{[this,
                                          handler = game.OverHttp()](const LoopbackServer::Request& request) {
        const auto is = [&](const std::string& lost) {
            // Without the check for empty, find would match every address, and by default
            // everything would be lost.
            return !lost.empty() && request.Target().find(lost) != std::string::npos;
        };
        while (isSlow) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // A lost request never reaches the game server, so nothing changes there. With a lost
        // answer the change is made, yet the device sees the same 502.
        const auto answer = is(lostRequests) ? std::nullopt : handler(request);
        while (is(lateAnswers) && isLate) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return is(lostRequests) || is(lostAnswers) ? LoopbackServer::Answer("502 Bad Gateway", "") : answer;
    }};
    std::shared_ptr<Player> player = std::make_shared<Player>();
    Ref<NakamaManager> manager;
    LogCapture log;
};

// One row: how the player answers, what the login has to leave behind, and which answer gets lost
// on the way.
struct Choice {
    std::optional<AccountMergeOption> Answer;  // empty: the question was closed
    bool IsLinked;
    double Gems;
    // The transactions one after another, in the order of delivery.
    std::string DeliveredAgain;
    std::string LostAnswers;
};

std::string delivered;  // purchases
// Replaces the delivery by one that records the transaction and notes it in the wallet, as it then
// counts as received. A purchase delivered twice would appear twice in the string.
void RememberDeliveries() {
    delivered.clear();
    OwedPurchases::Deliver = [](const std::string& transaction, const std::string& product) {
        delivered += transaction;
        GetData<CurrencySave>()->NotePurchase(transaction, product);
    };
}

class AccountChoiceTest : public AccountTest, public testing::WithParamInterface<Choice> {};

TEST_P(AccountChoiceTest, LeavesWhatThePlayerKeeps) {
    const Choice& choice = GetParam();
    RememberDeliveries();
    PlayOnTwoAccounts();
    player->Answer = choice.Answer;
    // Set after the preparation, whose own login mustn't be disturbed.
    lostAnswers = choice.LostAnswers;
    EXPECT_EQ(LogIn(), choice.IsLinked);
    EXPECT_EQ(player->Questions, 1);
    EXPECT_EQ(manager->IsLoggedIn(), choice.IsLinked);
    EXPECT_EQ(Gems(), choice.Gems);

    // Starts again as after a restart: the choice has to hold with the records loaded anew, not
    // just in memory.
    Await(manager->StartServerAsync(player));
    EXPECT_EQ(Gems(), choice.Gems);
    // 300 steps of 0.02 seconds give the deliveries six seconds of game time.
    for (int frame = 0; frame < 300; ++frame) Engine::Step(0.02);
    EXPECT_EQ(delivered, choice.DeliveredAgain);
}

// With KeepOther the wallet of 900 gems already has "there", so just "here" from the abandoned
// account is delivered. The last two rows repeat a choice with the answer to the merge lost: the
// server has merged, the device sees a 502, and the outcome has to be the same.
INSTANTIATE_TEST_SUITE_P(
    , AccountChoiceTest,
    testing::Values(Choice{std::nullopt, false, 5}, Choice{AccountMergeOption::Cancel, false, 5},
                    Choice{AccountMergeOption::KeepCurrent, true, 5},
                    Choice{AccountMergeOption::KeepOther, true, 900, "here"},
                    Choice{AccountMergeOption::KeepCurrent, true, 5, "", "/v2/account/merge"},
                    Choice{AccountMergeOption::KeepOther, true, 900, "here", "/v2/account/merge"}));

// The server merges this device's account into another one: that of a new player whose login got no answer, or one that is given
// up on another device.
TEST_F(AccountTest, ADeviceThatFindsItselfWithAnotherAccountIsOwedWhatNobodyGaveUp) {
    // How the device gets to the other account: the run goes on until the reload, a login comes in
    // between, or the game starts anew, either after the device has noticed the new user or
    // before.
    enum class Way { RunEnds, LogsInDuringTheRun, IsKilledLater, IsKilledAtOnce };
    struct Case {
        bool IsLoggedIn;
        Way How;
        // Before reaches the server ahead of the merge, Unheard is bought after it but before the
        // device knows, Later is bought last. A guest is owed all three, "abc". Who was logged in
        // gave up the old account elsewhere, so "j" is gone and "kl" is owed.
        std::string Before, Unheard, Later, Owed;  // purchases
    };
    for (const auto& [isLoggedIn, how, before, unheard, later, owed] :
         {Case{false, Way::RunEnds, "a", "b", "c", "abc"},
          {false, Way::IsKilledAtOnce, "d", "e", "f", "def"},
          {false, Way::LogsInDuringTheRun, "g", "h", "i", "ghi"},
          {true, Way::RunEnds, "j", "k", "l", "kl"},
          {true, Way::IsKilledLater, "m", "n", "o", "no"}}) {
        SCOPED_TRACE(before);
        // Out of the case before. On a busy machine the server may still lack a purchase, and nobody may leave then.
        while (!OwedPurchases::HaveAllArrived()) Await(manager->Data()->SendPendingData());
        LogOut();
        // Has to follow LogOut, which sets the a@ address again. An address for each case keeps
        // its account apart from those before.
        manager->SetEmailCredentials(before + "@ombrik.example", "secret");
        RememberDeliveries();
        SetGems(900);
        GetData<CurrencySave>()->NotePurchase(before, "gems");
        if (isLoggedIn) ASSERT_TRUE(LogIn());
        // The server has to hold the first purchase before the merge, or it would count as unheard
        // too.
        ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
        NakamaHttpClient other("http", "127.0.0.1", server->Port(), "ombrik-local", nullptr, false, 15, "1",
                               "");
        Await(other.AuthenticateDeviceAsync(AuthenticateDeviceRequest{AccountDevice{Device::NewUuid()}}));
        // This wallet lists no purchases, so after the change of account none of the three counts
        // as received.
        Await(other.WriteStorageObjectsAsync(WriteStorageObjectsRequest{
            {{"PlayerData", "CurrencySave", R"({"Currencies":{"Diamonds":{"Amount":5}}})", ""}}}));
        // The token is that of this device's account, which is thereby merged into the other one.
        Await(other.MergeAccountAsync(MergeAccountRequest{manager->GetClient().Session()->Token}));
        GetData<CurrencySave>()->NotePurchase(unheard, "gems");

        if (how != Way::IsKilledAtOnce) {
            // Holds the reload back, so that the run goes on under the new user and further
            // purchases can fall into this gap.
            manager->CanReload = [] { return false; };
            const std::string user = manager->UserId();
            manager->Data()->Wake();
            // The id may be empty in between, which isn't yet the new account.
            Await(tasks::Until([&] { return manager->UserId() != user && !manager->UserId().empty(); }));
            manager->Data()->Wake();
            Await(tasks::DelayRealtime(1));
        }
        if (how == Way::LogsInDuringTheRun) ASSERT_TRUE(Await(manager->LogIn(ELoginType::Email)));
        GetData<CurrencySave>()->NotePurchase(later, "gems");
        EXPECT_FALSE(OwedPurchases::HaveAllArrived()) << "he could log out without them";
        manager->CanReload = nullptr;
        if (how == Way::IsKilledLater || how == Way::IsKilledAtOnce) {
            // Stands for the kill: the manager starts again without the reload that an orderly
            // change would bring.
            Await(manager->StartServerAsync(player));
        } else {
            Await(tasks::Until([&] { return NakamaManager::ReloadingGame(); }));
            AwaitReload();
        }
        // The 5 gems come from the other account's wallet; the 900 went with the merged one.
        EXPECT_EQ(Gems(), 5);
        for (int frame = 0; frame < 300; ++frame) Engine::Step(0.02);
        EXPECT_EQ(delivered, owed);
    }
}

TEST_F(AccountTest, WhatTheWalletHasByNowIsNotDeliveredAgain) {
    RememberDeliveries();
    CurrencySave beaten;
    // Both the beaten wallet and the present one know purchase "a", so the comparison finds
    // nothing that is owed.
    for (CurrencySave* wallet : {&beaten, GetData<CurrencySave>().Get()}) wallet->NotePurchase("a", "gems");
    OwedPurchases::Compare(WriteRecord(beaten), "", manager->UserId());
    for (int frame = 0; frame < 300; ++frame) Engine::Step(0.02);
    EXPECT_EQ(delivered, "");
}

// The login mark has to be on the disk by the time LogIn returns, since Reload goes back to what
// was written there.
TEST_F(AccountTest, WhoeverHasLoggedInIsNoGuestAfterAKill) {
    ASSERT_TRUE(LogIn());
    Preferences::Reload();  // what hasn't reached the disk is lost
    EXPECT_TRUE(manager->IsLoggedIn());
}

TEST_F(AccountTest, DecidesByItselfBetweenAccountsThatDifferEnough) {
    constexpr int enough = std::numeric_limits<int>::max();
    struct Case {
        int OtherStars, Weight;
        std::optional<AccountMergeOption> Decision;
    };
    // This device has one star. Two stars with the full weight win and none lose, without a
    // question. With a weight of 5 the same two stars don't decide, so the player is asked, and as
    // he gives no answer the decision stays empty. Hence one question for the three cases.
    for (const Case& each : {Case{2, enough, AccountMergeOption::KeepOther},
                             Case{0, enough, AccountMergeOption::KeepCurrent}, Case{2, 5, std::nullopt}}) {
        GetData<Fame>()->Stars = 1;
        GetData<Fame>()->Save();
        ServerRecords other;
        auto fame = std::make_unique<Fame>();
        fame->Stars = each.OtherStars;
        fame->Weight = each.Weight;
        other.push_back(std::move(fame));
        std::optional<AccountMergeOption> decision;
        manager->OnMergeConflict("other", other, [&](AccountMergeOption option) { decision = option; });
        EXPECT_EQ(decision, each.Decision);
    }
    EXPECT_EQ(player->Questions, 1);
}

// The second login fails, and the mark left by the first has to survive that.
TEST_F(AccountTest, KeepsTheMarkWhenAnotherLinkFails) {
    ASSERT_TRUE(LogIn());
    manager->SetEmailCredentials("", "");
    EXPECT_FALSE(Await(manager->LogIn(ELoginType::Email)));
    EXPECT_TRUE(manager->IsLoggedIn());
}

TEST_F(AccountTest, LogsOutOnlyWithWhatTheServerHas) {
    SetGems(900);
    const std::string user = manager->UserId();
    Device::SetInternetReachable(false);
    // Offline nobody can tell whether the server has the gems, so the logout changes nothing, and
    // the wait for a reload ends at once.
    LogOut();  // without a confirmation
    EXPECT_EQ(Gems(), 900);
    EXPECT_EQ(manager->UserId(), user);

    Device::SetInternetReachable(true);
    const std::string teskerId = manager->TeskerID();
    LogOut();
    EXPECT_EQ(Gems(), 0);
    EXPECT_NE(manager->UserId(), user);
    // Unlike the user id, this one stays the same when the account changes.
    EXPECT_EQ(manager->TeskerID(), teskerId);
}

TEST_F(AccountTest, DeletesTheAccountOnceTheServerHas) {
    SetGems(900);
    int refusal = 0;
    const auto onRefusal = [&](int code, const std::string&) { refusal = code; };
    // The request doesn't reach the server, so the account still exists: the refusal is reported
    // with its 502 and the gems stay.
    lostRequests = "/v2/account/delete";
    manager->DeleteAccountAndRestart(onRefusal, {});
    Await(tasks::Until([&] { return refusal != 0; }));
    EXPECT_EQ(refusal, 502);
    EXPECT_EQ(Gems(), 900);

    lostRequests.clear();
    // In the second round the account is deleted but the answer is lost. The device sees the same
    // 502 as above, yet has to end with an empty wallet.
    for (const char* lost : {"", "/v2/account/delete"}) {
        SetGems(900);
        lostAnswers = lost;
        manager->DeleteAccountAndRestart(onRefusal, {});
        Await(tasks::Until([&] { return NakamaManager::ReloadingGame(); }));
        AwaitReload();
        EXPECT_EQ(Gems(), 0) << lost;
    }
}

// Else he seems to be logged in, and a logout loses everything. The first answer that tells of the new account may get lost.
TEST_F(AccountTest, WhoeverDeletesTheAccountOnAnotherDeviceCanLogInAgainWithWhatThisOneHas) {
    for (const char* lost : {"", "/v2/account/authenticate/device"}) {
        ASSERT_TRUE(LogIn());
        SetGems(900);
        ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
        const std::string user = manager->UserId();
        // A copy of the client has the same session, and so acts as a second device on this
        // account.
        NakamaHttpClient tablet = manager->GetClient();
        Await(tablet.DeleteAccountAsync(DeleteAccountRequest()));
        // In the second round the server creates the new account but the device isn't told, so it
        // has to ask again.
        lostAnswers = lost;
        manager->Data()->Wake();
        Await(tasks::DelayRealtime(2));
        lostAnswers.clear();
        // The login mark has to go with the old account, or the player couldn't link the new one.
        Await(tasks::Until([&] { return manager->UserId() != user && !manager->IsLoggedIn(); }));
        EXPECT_EQ(Gems(), 900);
        EXPECT_TRUE(LogIn());
        // Leaves time for the wallet to be sent to the new account. The read below goes to the
        // server, because the local 900 would prove nothing.
        Await(tasks::DelayRealtime(20));
        const ReadStorageObjectsRequest wallet{{{"PlayerData", "CurrencySave", manager->UserId()}}};
        EXPECT_EQ(Await(manager->GetClient().ReadStorageObjectsAsync(wallet))->Objects.size(), 1u)
            << "another device would find nothing";
        LogOut();
        // After the logout this device is a guest, so the 900 gems can come back only from the
        // account it finds by the address.
        player->Answer = AccountMergeOption::KeepOther;
        EXPECT_TRUE(LogIn());
        EXPECT_EQ(Gems(), 900);
    }
}

// The device hasn't noticed that its session is over, or has just begun to ask for one.
TEST_F(AccountTest, ALoginSucceedsRightAfterTheConnectionIsBack) {
    for (const bool isNoticed : {false, true}) {
        SCOPED_TRACE(isNoticed);
        ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
        NakamaHttpClient tablet = manager->GetClient();
        Await(tablet.DeleteAccountAsync(DeleteAccountRequest()));
        // Begins to ask for a new session, so that the login starts while that request is under
        // way.
        if (isNoticed) Assets::Load<NakamaServer>("persistence/NakamaServer")->ReAuthenticate();
        // The a@ address belongs to the account of the first round by now; using it again would
        // raise the question which account to keep, and nobody answers it here.
        manager->SetEmailCredentials(isNoticed ? "b@ombrik.example" : "a@ombrik.example", "secret");
        EXPECT_TRUE(LogIn());
        // An answer that arrives after the login mustn't take the mark away again.
        Await(tasks::DelayRealtime(5));
        EXPECT_TRUE(manager->IsLoggedIn());
        LogOut();
    }
}

// The server answers slowly, and this device has nothing to send.
TEST_F(AccountTest, NobodyLogsOutOfAnAccountThatWasJustDeletedOnAnotherDevice) {
    ASSERT_TRUE(LogIn());
    SetGems(900);
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    NakamaHttpClient tablet = manager->GetClient();
    Await(tablet.DeleteAccountAsync(DeleteAccountRequest()));
    isSlow = true;
    const Task<> logout = manager->LogOut();
    // Keeps the logout waiting for three seconds before the server may tell it that the account is
    // gone.
    Await(tasks::DelayRealtime(3));
    isSlow = false;
    Await(logout);
    AwaitReload();
    EXPECT_EQ(Gems(), 900);
}

// Else he could log out without it: the account that had it is gone.
TEST_F(AccountTest, APurchaseThatMovesWithALoginHasNotReachedThatAccountYet) {
    RememberDeliveries();
    ASSERT_TRUE(LogIn());
    LogOut();
    GetData<CurrencySave>()->NotePurchase("here", "gems");
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    EXPECT_TRUE(OwedPurchases::HaveAllArrived());
    player->Answer = AccountMergeOption::KeepOther;
    // Starts as true, so that the check below also fails if the change of account is never
    // announced.
    bool hasArrived = true;
    const auto nakama = Assets::Load<NakamaServer>("persistence/NakamaServer");
    const ScopedConnection change = nakama->OnUserAuthenticated.Add([&] {
        hasArrived = OwedPurchases::HaveAllArrived();
        // Goes offline at the moment of the change, so that the purchase delivered afterwards
        // can't reach the new account and stays marked as not arrived.
        Device::SetInternetReachable(false);
    });
    EXPECT_TRUE(LogIn());
    EXPECT_FALSE(hasArrived);
    for (int frame = 0; frame < 300; ++frame) Engine::Step(0.02);
    EXPECT_EQ(delivered, "here");
    EXPECT_FALSE(OwedPurchases::HaveAllArrived());
}

// Progress during the change would be lost with the old account.
TEST_F(AccountTest, TheGameRestsFromTheChoiceOfTheOtherAccountOn) {
    PlayOnTwoAccounts();
    player->Answer = AccountMergeOption::KeepOther;
    // The server merges at once, but its answer is held back, which keeps the device between the
    // choice and its result.
    lateAnswers = "/v2/account/merge";
    isLate = true;
    const auto login = manager->LogIn(ELoginType::Email);
    Await(tasks::Until([&] { return player->Questions == 1; }));
    EXPECT_TRUE(NakamaManager::ReloadingGame());
    isLate = false;
    EXPECT_TRUE(Await(login));
    AwaitReload();
    EXPECT_EQ(Gems(), 900);
}

// The server has forgotten the player. The device creates a new account before it is told that the old one was deleted.
TEST_F(AccountTest, ADeletedAccountLeavesNothingThoughItsEndIsHeardLate) {
    SetGems(900);
    const std::string user = manager->UserId();
    // The deletion is carried out while its answer waits, so the device still believes in the old
    // account.
    lateAnswers = "/v2/account/delete";
    isLate = true;
    manager->DeleteAccountAndRestart({}, {});
    Await(tasks::DelayRealtime(1));
    // Sent with a session whose account is gone, this request makes the device sign in anew. Its
    // own result doesn't matter.
    manager->GetClient().GetPlayerProfileAsync(GetPlayerProfileReq()).Forget();
    Await(tasks::Until([&] { return manager->UserId() != user && !manager->UserId().empty(); }));
    isLate = false;
    Await(tasks::Until([&] { return NakamaManager::ReloadingGame(); }));
    AwaitReload();
    EXPECT_EQ(Gems(), 0);
}

// The account is deleted while its records are being loaded, and while a login and a new name are being sent.
TEST_F(AccountTest, WhatComesLateFromAnAccountThatIsGoneChangesNothing) {
    const auto profiles =
        MakeOwned<PlayerProfileManager>(Assets::Load<NakamaServer>("persistence/NakamaServer"));
    const std::string user = manager->UserId();
    SetGems(900);
    // Holds the login, the new name and the deletion at the server, so that they are all open when
    // the reload begins.
    isSlow = true;
    const auto login = manager->LogIn(ELoginType::Email);
    const auto update = profiles->UpdatePlayerProfile({.DisplayName = "Ada"});
    manager->DeleteAccountAndRestart({}, {});
    manager->ReloadGame();
    isSlow = false;
    Await(tasks::Until([&] { return manager->UserId() != user && !manager->UserId().empty(); }));
    AwaitReload();
    // Both tasks have to end although their account is gone; a task left hanging would block here.
    Await(login);
    Await(update);
    EXPECT_EQ(Gems(), 0);
    EXPECT_FALSE(manager->IsLoggedIn());
    const auto profile = Await(manager->GetClient().GetPlayerProfileAsync(GetPlayerProfileReq()));
    EXPECT_NE(profile->PlayerProfile->DisplayName, "Ada");
}

TEST_F(AccountTest, LooksForWhatAnotherDeviceSavedWhenTheConnectionComesAfterTheStart) {
    SetGems(5);
    // The server needs a stored wallet first, since the other device replaces that one by its
    // version.
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    NakamaHttpClient other = manager->GetClient();
    const ReadStorageObjectsRequest request{{{"PlayerData", "CurrencySave", manager->UserId()}}};
    const StorageObject seen = Await(other.ReadStorageObjectsAsync(request))->Objects.at(0);
    const std::string gems = R"({"Currencies":{"Diamonds":{"Amount":900}}})";
    Await(other.WriteStorageObjectsAsync(
        WriteStorageObjectsRequest{{{seen.Collection, seen.Key, gems, seen.Version}}}));

    Device::SetInternetReachable(false);
    // The start has to work offline with the 5 gems. Once the connection is back, the device finds
    // the 900 and reloads by itself.
    Await(manager->StartServerAsync(player));
    Device::SetInternetReachable(true);
    Await(tasks::Until([&] { return NakamaManager::ReloadingGame(); }));
    AwaitReload();
    EXPECT_EQ(Gems(), 900);
}

}  // namespace
}  // namespace ombrik
