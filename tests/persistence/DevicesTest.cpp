/*
 * Tells short stories of one account on two devices and checks that one side's records are left on
 * both in the end. The phone is a real DataManager with its server connection, while the tablet is
 * played by reading and writing the server's records directly. Time moves only when a story says
 * so, and the phone's clock may be years off while the server's is right. Work that a step begins
 * is finished by a later step, so the order of calls decides whether an answer comes before or
 * after the player's next act.
 */
#include <gmock/gmock.h>

#include "persistence/DataManager.h"
#include "persistence/RecordText.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/system/Device.h"
#include "server_client/messages/Storage.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

// What a side has, in three records.
struct Side {
    int Level = 0;
    double Coins = 0;
    int Gear = 0;
    // The coins are compared exactly, which works for the whole numbers used here.
    bool operator==(const Side&) const = default;
};
// GoogleTest finds this by its name and uses it when a comparison fails.
void PrintTo(const Side& side, std::ostream* stream) {
    *stream << "level " << side.Level << ", " << side.Coins << " coins, gear " << side.Gear;
}

// One account on a phone, which is the game here, and on a tablet, which is only seen by what it writes.
class Devices {
public:
    // The server gets the true time and the phone the wrong one. Both have to be in place before
    // Restart() signs in. The rest brings {10, 100, 1} to the server, from where all stories
    // begin.
    explicit Devices(TimeSpan clockError) {
        LocalGameServer::GameTime = [this] { return _now; };
        Clock::ReplaceUtc([this, clockError] { return _now + clockError; });
        Restart();
        Wait(1);
        Play({10, 100, 1});
        PutAside();
        Wait(1);
    }
    // The replaced clocks refer to this object, so they must be put back before it is gone, and
    // the manager must go while they still work.
    ~Devices() {
        _data.reset();
        Device::SetInternetReachable(true);
        Clock::ReplaceUtc(nullptr);
        LocalGameServer::GameTime = Clock::UtcNow;
    }

    void Restart() {
        _data.reset();
        // Cleared before Finish(), which would otherwise call Restart() again, and so on without
        // end.
        _isReplaced = false;
        Finish();
        _server->StartServer();
        bool isSignedIn = false;
        _server->SubscribeOnInitFinishedEvent([&] { isSignedIn = true; });
        Await(tasks::Until([&] { return isSignedIn; }));
        _data = std::make_shared<DataManager>(_server);
        _data->CanReplace = [this] { return !IsInRun; };
        // Only noted here, since Restart() destroys the manager that is just making this call.
        // Finish() does it once the work is over.
        _data->OnReplaced = [this] { _isReplaced = true; };
        _data->AddDataToSystem<GameParams>();
        _data->AddDataToSystem<CurrencySave>();
        _data->AddDataToSystem<GearData>();
        _data->AddDataToSystem<UIUnlockSave>();
        Await(_data->LoadAll(15));
    }
    // The time moves first, so answers still on their way arrive at the later time. However long
    // the wait, Tick() is called once.
    void Wait(double minutes) {
        _now = _now + TimeSpan::FromMinutes(minutes);
        Finish();
        Engine::Step(minutes * 60);
        SetOnline(Device::IsInternetReachable());  // its session may be over
        Begin([this] { _data->Tick(); });
        Finish();
    }
    // The server's answer comes with the next wait.
    void PutAside() {
        Begin([this] { _data->PutAside(); });
    }
    void Wake() {
        Begin([this] { _data->Wake(); });
    }
    void SetOnline(bool isOnline) {
        Device::SetInternetReachable(isOnline);
        if (isOnline) Await(tasks::Until([this] { return _server->IsUserAuthenticated(); }));
    }
    // Touch() is what marks a change as the player's. Play() with unchanged values is therefore
    // only a touch.
    void Play(const Side& side) {
        Begin([this] { _data->Touch(); });
        Change(side);
    }
    // He opens a page, which from then on isn't new to him.
    void Look() {
        Begin([this] { _data->Touch(); });
        _data->GetData<UIUnlockSave>()->Unlock("Page");
        _data->SavePendingDataNow();
    }
    // At the end of a fight in which he only watches.
    void Win(const Side& side) {
        Change(side);
        Begin([this] { _data->SavePendingData().Forget(); });
    }
    // The game does it by itself.
    void Change(const Side& side) {
        const auto progress = _data->GetData<GameParams>();
        const auto wallet = _data->GetData<CurrencySave>();
        const auto gears = _data->GetData<GearData>();
        // Sets the value and saves the record only if it was another one. From {10, 100, 1} to
        // {10, 110, 1} only the wallet is saved.
        if (std::exchange(progress->AnalyticsTracking, side.Level) != side.Level) progress->Save();
        if (std::exchange(wallet->CurrencyValues["Coins"], side.Coins) != side.Coins) wallet->Save();
        if (std::exchange(gears->GearInts["Gear"], side.Gear) != side.Gear) gears->Save();
        _data->SavePendingDataNow();
    }
    Side OnPhone() const {
        return {_data->GetData<GameParams>()->AnalyticsTracking,
                _data->GetData<CurrencySave>()->GetCurrencyValue("Coins"),
                _data->GetData<GearData>()->GetGearInt("Gear")};
    }

    // The tablet takes what is on the server, plays for ten minutes, and sends that.
    void PlayOnTablet(const Side& side, bool isItsOwnDoing = false) {
        Finish();
        const bool wasOnline = Device::IsInternetReachable();
        // The tablet writes through the phone's own client, so the network must be on for a moment
        // even if the phone is offline in the story.
        Device::SetInternetReachable(true);
        _now = _now + TimeSpan::FromMinutes(10);
        Copies copies(*this);
        copies.Progress.AnalyticsTracking = side.Level;
        copies.Wallet.CurrencyValues["Coins"] = side.Coins;
        copies.Gears.GearInts["Gear"] = side.Gear;
        std::vector<WriteStorageObject> batch;
        for (const StorageObject& seen : copies.Objects) {
            // The wallet is always sent, and the progress too unless the tablet's game acted by
            // itself. So {10, 70, 2} sends all three records, but ChangeOnTablet() with {10, 101,
            // 1} sends the wallet alone, which is how the phone can tell that nobody played there.
            const std::string text = WriteRecord(copies.Of(*seen.Key));
            if (text != seen.Value || seen.Key == "CurrencySave" ||
                (seen.Key == "GameParams" && !isItsOwnDoing))
                batch.push_back({seen.Collection, seen.Key, text, seen.Version});
        }
        Await(_server->Client().WriteStorageObjectsAsync(WriteStorageObjectsRequest{batch}));
        Device::SetInternetReachable(wasOnline);
    }
    void ChangeOnTablet(const Side& side) { PlayOnTablet(side, true); }
    Side OnServer() {
        Copies copies(*this);
        return {copies.Progress.AnalyticsTracking, copies.Wallet.GetCurrencyValue("Coins"),
                copies.Gears.GetGearInt("Gear")};
    }

    bool IsInRun = false;

private:
    void Begin(const std::function<void()>& action) { _work.emplace_back(action); }
    void Finish() {
        // The list is taken out first, so work that begins meanwhile waits for the next call.
        // Steps of zero seconds let tasks go on without moving the game's time.
        for (const tasks::Group& work : std::exchange(_work, {})) {
            while (!work.IsDone()) {
                MainThread::WaitForPending(std::chrono::milliseconds(1));
                Engine::Step(0);
            }
        }
        if (_isReplaced) Restart();
    }

    struct Copies {
        explicit Copies(Devices& devices) {
            ReadStorageObjectsRequest request;
            for (const char* key : {"GameParams", "CurrencySave", "GearData"})
                request.ObjectIds.push_back({"PlayerData", key, devices._server->UserId()});
            Objects = Await(devices._server->Client().ReadStorageObjectsAsync(request))->Objects;
            for (const StorageObject& object : Objects) ReadRecord(Of(*object.Key), *object.Value);
        }
        // Any other key would end up in the gears, so this must grow with the list of keys
        // requested above.
        ServerBaseData& Of(const std::string& key) {
            if (key == "GameParams") return Progress;
            if (key == "CurrencySave") return Wallet;
            return Gears;
        }
        std::vector<StorageObject> Objects;
        GameParams Progress;
        CurrencySave Wallet;
        GearData Gears;
    };

    const Ref<NakamaServer> _server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    std::shared_ptr<DataManager> _data;
    // Read before the constructor replaces the clock, so every story starts from the real time.
    DateTime _now = Clock::UtcNow();
    std::vector<tasks::Group> _work;
    bool _isReplaced = false;
};

// All begin with level 10, 100 coins and the first level of a gear, on both devices.
struct Story {
    const char* Name;
    // A plain function pointer, so the lambdas can't capture anything and reach the devices only
    // through their argument.
    void (*Tell)(Devices& we);
    Side Left;  // in the end, everywhere
};

const Story Stories[] = {
    {"ARunEndsWhileTheTabletHasWonThreeLevels",
     [](Devices& we) {
         // During the run CanReplace says no, so the tablet's level 13 has to wait. Afterwards it
         // wins over the phone's 11.
         we.IsInRun = true;
         we.PutAside();
         we.PlayOnTablet({13, 500, 1});
         we.Wake();
         we.Wait(1);
         we.Play({11, 200, 1});
         we.Wait(1);
         we.IsInRun = false;
     },
     {13, 500, 1}},
    {"ARunGoesOnAfterALookAtTheTablet",
     [](Devices& we) {
         // The tablet's extra coin was its game's own doing, so it can't outweigh the level won in
         // the run.
         we.IsInRun = true;
         we.ChangeOnTablet({10, 101, 1});
         we.Play({10, 100, 1});
         we.Wait(1);
         we.Win({11, 150, 1});
         we.Wait(1);
         we.IsInRun = false;
     },
     {11, 150, 1}},
    {"ThePhoneIsOnlyLookedAtOfflineAfterTheTabletWasPlayed",
     [](Devices& we) {
         // Looking at a page touches the phone later than the tablet was played, but changes none
         // of the three records compared here.
         we.SetOnline(false);
         we.PlayOnTablet({10, 70, 2});
         we.Wake();
         we.Wait(1);
         we.Look();
     },
     {10, 70, 2}},
    {"SomethingIsClaimedBeforeTheServerAnswers",
     [](Devices& we) {
         // No wait lies between waking and claiming, so the 110 coins are built on the old 100 and
         // must give way to the 5000.
         we.PutAside();
         we.PlayOnTablet({10, 5000, 1});
         we.Wake();
         we.Play({10, 110, 1});
     },
     {10, 5000, 1}},
    {"ATicketGrowsInAWindowThatNobodyTouches",
     [](Devices& we) {
         we.Play({10, 100, 1});
         we.PlayOnTablet({10, 5000, 1});
         we.Wait(10);
         // Without a touch this coin is no sign of play, even though it comes ten minutes after
         // the tablet's last write.
         we.Change({10, 101, 1});
         we.Wait(1);
     },
     {10, 5000, 1}},
    {"AWindowIsTouchedAfterMinutes",
     [](Devices& we) {
         we.PlayOnTablet({10, 5000, 1});
         we.Wait(10);
         we.Play({10, 110, 1});
     },
     {10, 5000, 1}},
    {"TheStoreDeliversWhileTheTabletIsPlayed",
     [](Devices& we) {
         we.Play({10, 100, 1});
         we.Wait(1);
         we.PlayOnTablet({10, 70, 2});
         // The delivery isn't merged into the other side: the tablet's 70 coins stay 70, as one
         // side is taken whole.
         we.Change({10, 600, 1});
     },
     {10, 70, 2}},
    {"TheStoreDeliversOnTheTabletWhileThePhoneIsPlayedOffline",
     [](Devices& we) {
         we.SetOnline(false);
         we.Wake();
         we.Wait(1);
         we.Play({10, 50, 2});
         // The tablet's write is the later one, but its progress isn't in it, so the phone's
         // purchase stands.
         we.ChangeOnTablet({10, 600, 1});
     },
     {10, 50, 2}},
    {"AWindowIsTouchedAfterAShortVisitToTheTablet",
     [](Devices& we) {
         we.Play({10, 100, 1});
         we.Wait(1);
         we.PlayOnTablet({10, 70, 2});
         we.Play({10, 110, 1});
     },
     {10, 70, 2}},
    {"AFightIsWonWithoutAPressWhileTheTabletOnlySpends",
     [](Devices& we) {
         we.Play({10, 100, 1});
         we.Wait(1);
         we.PlayOnTablet({10, 90, 1});
         // Nobody touched the phone, yet level 11 beats level 10.
         we.Win({11, 150, 1});
     },
     {11, 150, 1}},
    {"ALevelIsWonOfflineWhileTheTabletOnlySpends",
     [](Devices& we) {
         we.SetOnline(false);
         we.Wake();
         we.Wait(1);
         we.Play({11, 150, 1});
         we.PlayOnTablet({10, 90, 1});
     },
     {11, 150, 1}},
    {"AGearIsBoughtOfflineBeforeTheTabletEarns",
     [](Devices& we) {
         we.SetOnline(false);
         we.Wake();
         we.Wait(1);
         we.Play({10, 50, 2});
         // At equal levels the later play counts, and the tablet's is ten minutes after the
         // phone's. The next story has the same two plays in the other order and the other result.
         we.PlayOnTablet({10, 130, 1});
     },
     {10, 130, 1}},
    {"AGearIsBoughtOfflineAfterTheTabletHasEarned",
     [](Devices& we) {
         we.SetOnline(false);
         we.PlayOnTablet({10, 130, 1});
         we.Wake();
         we.Wait(1);
         we.Play({10, 50, 2});
     },
     {10, 50, 2}},
    {"AGearIsBoughtAtOnceAndTheServerAnswersLate",
     [](Devices& we) {
         we.SetOnline(false);
         we.Wake();
         // The tablet does nothing here, so playing right after waking must not cost the purchase.
         we.Play({10, 50, 2});
         we.Wait(1);
     },
     {10, 50, 2}},
    {"AGearIsBoughtAtOnceAndMoreIsPlayedLater",
     [](Devices& we) {
         we.SetOnline(false);
         we.PlayOnTablet({10, 130, 3});
         we.Restart();
         we.Play({10, 50, 2});
         we.Wait(1);
         // The first purchase is made at once after an offline start. The play a minute later is
         // what makes the phone's side count.
         we.Play({10, 60, 2});
     },
     {10, 60, 2}},
    {"TheNetworkGoesWhileThePhoneIsPutAside",
     [](Devices& we) {
         we.Play({11, 150, 1});
         we.PutAside();
         // The send has begun but may not have arrived, so level 11 must still be pending when the
         // network is back.
         we.SetOnline(false);
         we.Wait(1);
     },
     {11, 150, 1}},
    {"ThePhoneDiesBeforeItHearsThatAllHasArrived",
     [](Devices& we) {
         we.Play({10, 150, 1});
         we.PutAside();
         // The manager goes before it has dealt with the answer. The next one must not take its
         // 150 coins for news and write them over the tablet's 70.
         we.Restart();
         we.PutAside();
         we.PlayOnTablet({10, 70, 2});
         we.Wake();
     },
     {10, 70, 2}},
};

class StoryTest : public testing::TestWithParam<std::tuple<Story, int>> {};

TEST_P(StoryTest, EndsWithOneSideOnAllDevices) {
    const auto& [story, years] = GetParam();
    const LogCapture log;
    Devices devices(TimeSpan::FromDays(365 * years));
    ASSERT_EQ(devices.OnServer(), (Side{10, 100, 1}));
    story.Tell(devices);
    devices.SetOnline(true);
    devices.Wake();
    // Several waits, as the phone may first have to judge, then restart with the other side's
    // records or send its own.
    for (int i = 0; i < 3; ++i) devices.Wait(1);
    EXPECT_EQ(devices.OnPhone(), story.Left);
    EXPECT_EQ(devices.OnServer(), story.Left);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// Each of the 17 stories runs with a right clock, one two years fast and one two years slow, which
// makes 51 tests. The ending keeps their names unique.
INSTANTIATE_TEST_SUITE_P(, StoryTest, testing::Combine(testing::ValuesIn(Stories), testing::Values(0, 2, -2)),
                         [](const auto& test) {
                             const int years = std::get<1>(test.param);
                             return std::string(std::get<0>(test.param).Name) + (years > 0 ? "WithAFastClock"
                                                                                 : years < 0
                                                                                     ? "WithASlowClock"
                                                                                     : "");
                         });

// A device that was only looked at would seem to have played.
TEST(DevicesTest, WhatTheGameChangesByItselfWaitsForThePlayer) {
    Devices devices({});
    devices.Wake();
    devices.Wait(1);
    devices.Change({10, 101, 1});
    devices.Wait(1);
    devices.PutAside();
    devices.Wait(1);
    // Neither the wait nor putting the phone aside has sent the extra coin. Only the touch in
    // Look() lets it go, within two waits of 18 seconds.
    EXPECT_EQ(devices.OnServer(), (Side{10, 100, 1}));
    devices.Wake();
    devices.Wait(1);
    devices.Look();
    devices.Wait(0.3);
    devices.Wait(0.3);
    EXPECT_EQ(devices.OnServer(), (Side{10, 101, 1}));
    devices.Play({10, 101, 2});
    devices.Wait(1);
    EXPECT_EQ(devices.OnServer(), (Side{10, 101, 2}));
}

}  // namespace
}  // namespace ombrik
