/*
 * Checks that daily chests, quests and the shop's free gifts follow the network's time, whatever
 * the device's clock and time zone say. Each start resets the engine and installs a chosen clock,
 * while a loopback server gives the true time in its `Date` header or holds the request back. A
 * test that starts the game again saves first, since its progress has to outlast the reset.
 */
#include <atomic>
#include <thread>

#include "commerce/CurrencyFreebieController.h"
#include "framework/Realtime.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/system/LoopbackServer.h"
#include "platform/system/Preferences.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestEvents.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

// The device has any time and time zone, while the network knows the correct time.
class ClocksTest : public testing::Test {
protected:
    ~ClocksTest() override { Engine::Reset(); }

    // `hours` moves the true time on from the base date, `lie` is the error of the device's clock
    // and `zone` its offset from UTC. With (1, 48, 0) it is truly 11:00 on 1 May, while the device
    // says 11:00 on 3 May.
    void StartGame(double hours, double lie, double zone) {
        Engine::Reset();
        _now = DateTime(2026, 5, 1, 10) + TimeSpan::FromHours(hours);
        // Adding the unscaled time lets the false clock run on while the engine steps; its error
        // stays the same.
        Clock::ReplaceUtc([now = _now + TimeSpan::FromHours(lie)] {
            return now + TimeSpan::FromSeconds(Clock::UnscaledTime());
        });
        Clock::ReplaceLocalOffset([zone](DateTime) { return TimeSpan::FromHours(zone); });
        Preferences::SetText("TimeServers", _server.Url("/"));
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        const auto hasStarted = [this] {
            // A silent server can't make the time known, so such a start is content with the main
            // scene.
            return Scenes::Find("MainScene") && (_isSilent || Realtime::IsKnown());
        };
        if (!StepUntil(hasStarted)) throw Error("The game does not start.");
        for (const char* lock : {DailyChestService::FEATURE_LOCK_ID, ActivityService::MissionsUnlockId})
            GetFeatureUnlockerService()->StoreUnlock(lock);
        GetDailyChestService()->Refresh();
        GetActivityService()->TryToActivateQuestsSystem();
        Engine::Step(1.5);  // quests look at the time each second
    }
    static std::vector<Ref<CurrencyFreebieController>> GiftsOfShop() {
        const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"));
        Engine::Step(0.1);
        return {shop->FindBelow("FreeGems")->GetComponent<CurrencyFreebieController>(),
                shop->FindBelow("FreeSurprise")->GetComponent<CurrencyFreebieController>()};
    }
    // The claim may need some frames after the press, so this steps until the gift can't be
    // claimed any more.
    static void Take(const Ref<CurrencyFreebieController>& gift) {
        gift->OnPressed();
        EXPECT_TRUE(StepUntil([&] { return !gift->IsClaimable(); }));
    }
    static void Save() {
        StepUntil([] { return NakamaManager::Instance()->SavePendingDataNow(); });
    }

    // The server's handler polls this while it holds a request back and the test changes it
    // meanwhile, hence the atomic. Like `_now` it is declared before `_server`, so both outlive
    // the handler that reads them.
    std::atomic<bool> _isSilent = false;  // the network doesn't answer yet

private:
    DateTime _now;
    LoopbackServer _server{[this](const auto&) -> std::optional<std::string> {
        while (_isSilent) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return LoopbackServer::Answer("200 OK", "",
                                      "Date: " + _now.ToText("ddd, dd MMM yyyy HH:mm:ss 'GMT'") + "\r\n");
    }};
};

// Otherwise who changes the clock would be paid for each day that he makes.
TEST_F(ClocksTest, AWrongClockCostsNoChestAndBeginsNoDayOfQuestsWhereThereIsANetwork) {
    const struct {
        const char* What;
        double Lie, Zone;
    } cases[] = {{"a day ahead", 24, 0},
                 {"a year ahead", 8760, 0},
                 {"an hour back", -1, 0},
                 {"from the first time zone to the last", 0, -11}};
    double start = 0;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.What);
        StartGame(start, 0, 14);
        const auto hasChest = [] { return GetDailyChestService()->GetFirstChest() >= 0; };
        const auto xp = [] { return GetActivityService()->GetTrack("daily")->CurrentXP(); };
        EXPECT_FALSE(hasChest());
        EXPECT_EQ(xp(), 0);
        GetDailyChestService()->EnsureHasChest();
        GetActivityService()->GetTrack("daily")->AddXP(10);
        Save();
        // Only one true hour has passed, so neither the chest nor the 10 XP may go.
        StartGame(start + 1, each.Lie, each.Zone);
        EXPECT_TRUE(hasChest());
        EXPECT_EQ(xp(), 10);
        Save();
        // The clock is right again, which would reveal a reset time or a quest day that the lie
        // had left in the save.
        StartGame(start + 2, 0, each.Zone);
        EXPECT_TRUE(hasChest());
        EXPECT_EQ(xp(), 10);
        Save();
        // More than a day after this case began, so the next one finds neither its chest nor its
        // XP.
        start += 24.5;
    }
}

TEST_F(ClocksTest, TheStartThatBeginsNewQuestsCountsForThem) {
    StartGame(0, 0, 0);
    Save();
    _isSilent = true;
    // Eight days are enough to end both the day and the week. The network is silent during the
    // start, so the listeners below are attached before the time is known and the tracks are
    // reset.
    StartGame(8 * 24, 0, 0);
    std::vector<std::string> told;
    const ScopedConnection begun =
        QuestEvents::OnTrackReset.Add([&](const std::string& track) { told.push_back(track); });
    const ScopedConnection counted =
        QuestReports::Counted.Add([&](QuestGoalTypeTag, int, int) { told.emplace_back("this start"); });
    _isSilent = false;
    EXPECT_TRUE(StepUntil([&] { return told.size() >= 4; }));
    // The order matters: a start counted before the resets would go to quests that are about to be
    // replaced.
    EXPECT_THAT(told, testing::ElementsAre("daily", "weekly", "this start", "this start"));
}

// Otherwise a player watches a video for nothing, since the gift isn't back yet.
TEST_F(ClocksTest, AGiftThatSeemedToBeBackWaitsOnceTheNetworkHasToldTheTime) {
    StartGame(0, 0, 0);
    for (const auto& gift : GiftsOfShop()) Take(gift);
    Save();
    _isSilent = true;
    // One true hour after the gifts were taken the device claims that 49 have passed. The gifts
    // are built on that wrong time and have to correct themselves.
    StartGame(1, 48, 0);
    const auto gifts = GiftsOfShop();
    _isSilent = false;
    EXPECT_TRUE(StepUntil([] { return Realtime::IsKnown(); }));
    for (const auto& gift : gifts) EXPECT_FALSE(gift->IsClaimable()) << gift->Name();
}

TEST_F(ClocksTest, AGiftThatIsTakenBeforeTheNetworkHasToldTheTimeWaitsADay) {
    _isSilent = true;
    // The gifts are taken at a time two days too early. Measured from there, 48 hours would seem
    // to have passed as soon as the true time arrives.
    StartGame(0, -48, 0);
    const auto gifts = GiftsOfShop();
    for (const auto& gift : gifts) Take(gift);
    _isSilent = false;
    EXPECT_TRUE(StepUntil([] { return Realtime::IsKnown(); }));
    Engine::Step(1.5);
    for (const auto& gift : gifts) EXPECT_FALSE(gift->IsClaimable()) << gift->Name();
}

}  // namespace
}  // namespace ombrik
