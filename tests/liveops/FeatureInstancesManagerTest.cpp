/*
 * Checks how battle pass and tower features follow the server's list of instances and the passing
 * of time. Most tests boot the game, move a clock or spoil the server's answers, and step frames
 * until a feature handle shows the expected Status. The clock, the server address and the local
 * server's time are shared by the whole process, so a test that changes them resets the engine and
 * puts the address or server time back before it ends. The fixture near the end hands instances
 * straight to a BattlePassDispatcherBinding, so it can choose their states and order itself.
 */
#include "liveops/FeatureInstancesManager.h"

#include <atomic>
#include <thread>

#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "items/currencies/CurrencyService.h"
#include "liveops/LiveFeatureSave.h"
#include "liveops/instances/BattlePassDispatcherBinding.h"
#include "liveops/instances/FeatureInstanceUtility.h"
#include "modes/tower/TowerModeInstance.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/system/Preferences.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/MainBattlePassInstance.h"
#include "sdk_bridge/AccessProcess.h"
#include "server_client/local/LocalGameServer.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Owes exactly 5 diamonds, so the wallet shows both whether the reward was paid and how often.
class SeasonSave : public LiveFeatureSave {
public:
    std::vector<PendingReward> GetPendingRewards() const override { return {{ItemNames::Diamonds, 5, 0}}; }
    TransactionLocation Location() const override { return TransactionLocation::ChapterReward; }
};

using FeatureInstancesManagerTest = GameTest;

// Termination is tried in three situations: without a save, with a save that owes something, and
// once more after it has paid. The middle one alone may change the wallet and the list.
TEST_F(FeatureInstancesManagerTest, ForgetsAFeatureThatHasEndedAndPaidWhatItOwed) {
    const auto manager = NakamaManager::Instance()->FeatureInstancesManager();
    // A reference to the manager's own list, so the later size checks see entries disappear
    // without asking again.
    const auto& features = manager->GetLiveFeaturesDefinitions();
    manager->FetchActiveLiveFeaturesAsync();
    // The handle is taken before the season is known. It stays the same object while its Status
    // and Instance change, which is why the waits below can keep reading it.
    const auto& season = manager->Get<MainBattlePassInstance>();
    ASSERT_TRUE(StepUntil([&] { return !features.empty() && season.Status() == FeatureStatus::Active; }));
    EXPECT_FALSE(season.Instance()->Config().Tiers.empty());

    // Copied, since termination removes the entry from the list and a reference to the front
    // element would not survive that.
    const LiveFeatureDefinition first = features.front();
    const std::size_t count = features.size();
    // Without a save the first call has to leave the list as it is, so the count is compared
    // before a save is put in.
    GetData<LiveOpsSave>()->LiveFeatureSaves.erase(first.DictionaryID);
    SaveHandler::TerminateLiveFeature(first);  // there is no save of it
    EXPECT_EQ(features.size(), count);
    // The index operator creates the entry that was just erased. The second termination after it
    // must do nothing: 5 diamonds and not 10, one feature fewer and not two.
    GetData<LiveOpsSave>()->LiveFeatureSaves[first.DictionaryID].Known = std::make_shared<SeasonSave>();
    SaveHandler::TerminateLiveFeature(first);
    SaveHandler::TerminateLiveFeature(first);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), 5);
    EXPECT_EQ(features.size(), count - 1);
    EXPECT_EQ(season.Status(), FeatureStatus::Finished);
}

// Here the time jumps by hand. It stands at 23:58:30 on 19 January, where the tower is only
// announced, and then leaps to 00:00:30 on the 20th, where it must be running without another
// fetch by the test.
TEST(FeatureInstancesTest, WhatIsAnnouncedBeginsWhileTheGameIsOpen) {
    Engine::Reset();
    AccessProcess::Trust();
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && Realtime::Source().IsInitialized(); }));
    // Moves both clocks to the same moment. If just one moved, the server's answers and the game's
    // own time would disagree by the length of the jump. The cast is unchecked, so the time source
    // has to be a CheatTimeSource when this is called.
    const auto setTime = [](DateTime utc) {
        Clock::ReplaceUtc([utc] { return utc; });  // the server's clock
        static_cast<CheatTimeSource&>(Realtime::Source()).SetManualTime(utc);
    };
    const DateTime start(2025, 1, 20, 0, 0, 30);
    setTime(start - TimeSpan::FromMinutes(2));
    const auto manager = NakamaManager::Instance()->FeatureInstancesManager();
    const auto& tower = manager->Get<TowerModeInstance>();
    manager->FetchActiveLiveFeaturesAsync();
    // The announcement has to arrive before the jump, otherwise the test would merely see a tower
    // that was already running when it was first fetched.
    ASSERT_TRUE(StepUntil([&] { return tower.Status() == FeatureStatus::Anticipation; }));
    setTime(start);
    EXPECT_TRUE(StepUntil([&] { return tower.Status() == FeatureStatus::Active; }));
    Engine::Reset();
}

// Runs once with the player awake and once after two days of pause. Both rounds reach the change
// of season at midnight before 3 March, and the test itself never calls for a fetch.
TEST(FeatureInstancesTest, WhoStaysInTheLobbyGetsTheNextSeason) {
    for (const double asleep : {0.0, 2.0}) {  // days: after one the login is over
        Engine::Reset();
        // Leaves 30 seconds until midnight after the pause. With 0 days the game starts on 2 March
        // at 23:59:30; with 2 days it starts on 28 February at 23:59:30, and the pause brings it
        // to 2 March.
        const DateTime almostOver =
            DateTime(2025, 3, 3, 0, 0, 30) - TimeSpan::FromSeconds(60 + 86400 * asleep);
        // Tied to the engine's time, so stepping frames also moves the date forward.
        Clock::ReplaceUtc([=] { return almostOver + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && Realtime::IsKnown(); }));
        const auto& season =
            NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>();
        // Status is tested first, so the instance is not touched unless the season is active.
        // Comparing the ID matters because the old and the new season are both Active in their
        // turn.
        const auto isNow = [&](const char* id) {
            return season.Status() == FeatureStatus::Active &&
                   season.Instance()->FeatureDefinition().ID == id;
        };
        ASSERT_TRUE(StepUntil([&] { return isNow("season-2"); }));
        // The sleep is one long step while paused, so the game gets no ordinary frames in which to
        // renew anything before it wakes.
        Engine::SetPaused(true);
        Engine::Step(86400 * asleep, 0.1);
        Engine::SetPaused(false);
        EXPECT_TRUE(StepUntil([&] { return isNow("season-3"); }, 0.1)) << asleep;
        EXPECT_EQ(GetBattlePassService()->GetPhase("main"), BattlePassPhase::Active);
    }
    Engine::Reset();
}

// Starts at 23:55 on 2 March, five minutes before the season would end. After two minutes the
// server prolongs it, and five more minutes lead past the old end, to about 00:02.
TEST(FeatureInstancesTest, ASeasonThatIsProlongedGoesOn) {
    Engine::Reset();
    const DateTime almostOver = DateTime(2025, 3, 3) - TimeSpan::FromMinutes(5);
    Clock::ReplaceUtc([=] { return almostOver + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && Realtime::IsKnown(); }));
    const auto manager = NakamaManager::Instance()->FeatureInstancesManager();
    const auto& season = manager->Get<MainBattlePassInstance>();
    ASSERT_TRUE(StepUntil([&] { return season.Status() == FeatureStatus::Active; }));
    // Goes in steps of one second, so code that watches the time gets a frame near the moment of
    // the old end instead of one leap across it.
    const auto wait = [](int minutes) {
        for (int second = 0; second < 60 * minutes; ++second) Engine::Step(1);
    };
    wait(2);
    // Sets the server's time back by an hour, which moves the end of the season an hour later as
    // seen from the game's clock.
    LocalGameServer::GameTime = [] { return Clock::UtcNow() - TimeSpan::FromHours(1); };
    manager->FetchActiveLiveFeaturesAsync();
    // Waits for the new definition: its end must lie after 00:55, which the old end at midnight
    // does not. Otherwise the five minutes below could begin with the old end still in force.
    ASSERT_TRUE(StepUntil([&] {
        return manager->GetLiveFeaturesDefinitions().front().EndDate > almostOver + TimeSpan::FromHours(1);
    }));
    wait(5);
    EXPECT_EQ(season.Status(), FeatureStatus::Active);
    // The ID shows that the same season went on and was not replaced by its successor.
    EXPECT_EQ(season.Instance()->FeatureDefinition().ID, "season-2");
    Engine::Reset();
    // The local server's time is static and would otherwise reach into later tests with the hour
    // still missing.
    LocalGameServer::GameTime = Clock::UtcNow;
}

// Unlike the test that jumps to the start, this one lets time run, from 23:55:30 on 19 January
// across midnight.
TEST(FeatureInstancesTest, AnAnnouncedTowerOpensWhileThePlayerWaitsForIt) {
    Engine::Reset();
    const DateTime soon = DateTime(2025, 1, 20, 0, 0, 30) - TimeSpan::FromMinutes(5);
    Clock::ReplaceUtc([=] { return soon + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && Realtime::IsKnown(); }));
    const auto& tower = NakamaManager::Instance()->FeatureInstancesManager()->Get<TowerModeInstance>();
    ASSERT_TRUE(StepUntil([&] { return tower.Status() == FeatureStatus::Anticipation; }));
    // The wait also ends when 600 seconds have gone by, so its result alone does not prove that
    // the tower opened. The check of the time after it tells the two endings apart.
    EXPECT_TRUE(
        StepUntil([&] { return tower.Status() == FeatureStatus::Active || Clock::UnscaledTime() > 600; }, 1));
    EXPECT_LT(Clock::UnscaledTime(), 600);
    Engine::Reset();
}

// He still has the session of his last visit, so no login asks again.
TEST(FeatureInstancesTest, WhoeverStartsWithoutAConnectionGetsSeasonAndNameOnceThereIsOne) {
    LocalGameServer game("server.json");
    // Atomic because the loopback server calls its handler on another thread while the test
    // changes the flag.
    std::atomic<bool> isGone = false;
    const LoopbackServer server([&, answer = game.OverHttp()](const LoopbackServer::Request& request) {
        return isGone ? std::optional(LoopbackServer::Answer("503 Gone", "")) : answer(request);
    });
    NakamaServer::UseAddress(server.Url(""));
    // Each call is a fresh start of the game. It waits for the scene alone, not for the server, so
    // it can also succeed while there is no connection.
    const auto start = [] {
        Engine::Reset();
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        return StepUntil([] { return Scenes::Find("MainScene") != nullptr; });
    };
    ASSERT_TRUE(start());
    // Has the first visit's pending data written before the next start resets the engine, since
    // the second start depends on what that visit left behind.
    NakamaManager::Instance()->SavePendingDataNow();
    isGone = true;
    ASSERT_TRUE(start());
    const auto manager = NakamaManager::Instance();
    EXPECT_FALSE(manager->UserId().empty());
    // One second of frames without a connection, so that what is asked at the start can fail
    // before the server comes back.
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    isGone = false;
    // Nothing in the test asks again, so the game itself has to repeat its requests. Profile and
    // season must both arrive, because one could recover without the other.
    EXPECT_TRUE(StepUntil(
        [&] {
            return manager->PlayerProfileManager()->PlayerProfile() &&
                   manager->FeatureInstancesManager()->Get<MainBattlePassInstance>().Status() ==
                       FeatureStatus::Active;
        },
        0.1));
    Engine::Reset();
    NakamaServer::UseAddress("");
}

TEST(FeatureInstancesTest, ABadAnswerEndsNothingAndIsNotTheLast) {
    Engine::Reset();
    LocalGameServer game("server.json");
    // The handler reads these on the server's thread. They point to string literals, which live
    // until the program ends, so a swap can't leave it with a dangling pointer.
    std::atomic<const char*> badTarget = "/v2/ombrik_battlepass/configs", badAnswer = "{";
    const LoopbackServer server([&, answer = game.OverHttp()](const LoopbackServer::Request& request) {
        if (request.Target() != badTarget.load()) return answer(request);
        return std::optional(LoopbackServer::Answer("200 OK", badAnswer.load()));
    });
    NakamaServer::UseAddress(server.Url(""));
    // Begins before the game boots, because the first failed fetch is logged during the start.
    LogCapture log;
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    const auto manager = NakamaManager::Instance()->FeatureInstancesManager();
    const auto& season = manager->Get<MainBattlePassInstance>();
    ASSERT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Error, "batch fetch failed"); }));
    // From here the server answers properly again. The season must then appear without a call from
    // the test, which shows that the game tries again after a failure.
    badTarget = "";
    ASSERT_TRUE(StepUntil(
        [&] {
            return !manager->GetLiveFeaturesDefinitions().empty() && season.Status() == FeatureStatus::Active;
        },
        0.1));
    // A copy, so the comparison below would notice a change in the manager's list.
    const auto before = manager->GetLiveFeaturesDefinitions();
    // The first answer is valid JSON whose instance x lacks its times; the second breaks off in
    // the middle of a name. They fail at different stages and so log different messages.
    const struct {
        const char *Target, *Answer, *Message;
    } cases[] = {
        {"/v2/feature_instances/list", R"({"instances":[{"container_id":"x"}]})", "the times of x"},
        {"/v2/ombrik_battlepass/configs", R"({"configs":{"season)", "batch fetch failed"},
    };
    for (const auto& [target, answer, message] : cases) {
        // The message about the failed batch is already in the log from the start and would
        // otherwise satisfy the wait at once.
        log.Clear();
        // The answer is set before the target. The handler compares the target first and reads the
        // answer after it, so a request that matches the new target gets the answer belonging to
        // it.
        badAnswer = answer;
        badTarget = target;
        manager->FetchActiveLiveFeaturesAsync();
        EXPECT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Error, message); })) << target;
        // A few frames more, so that a late effect of the bad answer would show up before the
        // comparison.
        for (int frame = 0; frame < 3; ++frame) Engine::Step(1.0 / 60);
        EXPECT_EQ(manager->GetLiveFeaturesDefinitions(), before) << target;
        EXPECT_EQ(season.Status(), FeatureStatus::Active) << target;
    }
    Engine::Reset();
    NakamaServer::UseAddress("");
}

// The network's time may come after the season. By the device's clock that would be over by then.
TEST(FeatureInstancesTest, AClockThatIsSetRightEndsNoSeason) {
    Engine::Reset();
    // Taken from the device before its clock is replaced, and used below as the right time.
    const DateTime now = Clock::UtcNow();
    const auto timeWith = [now](double days) {
        return now + TimeSpan::FromDays(days) + TimeSpan::FromSeconds(Clock::UnscaledTime());
    };
    // The device is 60 days behind while the server is right. Both advance with the engine, so the
    // distance between them stays the same until the network's time arrives.
    Clock::ReplaceUtc([=] { return timeWith(-60); });
    LocalGameServer::GameTime = [=] { return timeWith(0); };
    std::atomic<bool> isLate = true;
    // Holds back its answer until the flag falls. The time is in the Date header and the body
    // stays empty.
    const LoopbackServer network([&](const auto&) -> std::optional<std::string> {
        while (isLate) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return LoopbackServer::Answer("200 OK", "",
                                      "Date: " + now.ToText("ddd, dd MMM yyyy HH:mm:ss 'GMT'") + "\r\n");
    });
    Preferences::SetText("TimeServers", network.Url());
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    // Lets the season's data arrive and be handled while the right time is still unknown. Waiting
    // for pending work gives the network threads real time, which stepping the engine alone would
    // not.
    for (int frame = 0; frame < 200; ++frame) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
    isLate = false;
    const auto& season = NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>();
    ASSERT_TRUE(StepUntil(
        [&] { return Realtime::Source().IsInitialized() && season.Status() == FeatureStatus::Active; }));
    // More than three seconds after the correction of 60 days, so an end caused by that leap would
    // have shown itself.
    for (int frame = 0; frame < 200; ++frame) Engine::Step(1.0 / 60);
    EXPECT_EQ(season.Status(), FeatureStatus::Active);
    // The end date must have been understood in the corrected time; counted from the device's old
    // clock it would lie about 60 days too early.
    EXPECT_GT(season.Instance()->FeatureDefinition().EndDate, Realtime::UtcNow());
    Engine::Reset();
    Preferences::Delete("TimeServers");
    LocalGameServer::GameTime = Clock::UtcNow;
}

// The local game server has a configuration for each instance whose name begins with "season" or "tower".
class BattlePassDispatcherBindingTest : public GameTest {
protected:
    // Records the tower's changes of status. The test compares the whole sequence at its end,
    // which also reveals superfluous notifications.
    BattlePassDispatcherBindingTest() {
        binding.Initialize(registry, Assets::Load<NakamaServer>("persistence/NakamaServer"));
        tower.Changed.Add([this](FeatureStatus status) { changes.push_back(status); });
    }
    // Instance and container share one ID. The first timing value is negative for a start that
    // lies ahead: -90 is what the timer text below shows as "Starts in 1min".
    static FeatureInstance Instance(const std::string& id, FeatureState state) {
        FeatureInstance instance;
        instance.InstanceId = instance.ContainerId = id;
        instance.State = state;
        instance.TimingData = {-90, -7200};
        return instance;
    }
    // The callback tells the binding whether the answer is still wanted; with false, the handles
    // must stay as they were. A failed ASSERT_TRUE leaves this helper but not the test that called
    // it.
    void Apply(const std::vector<FeatureInstance>& instances, bool isStillCurrent = true) {
        const auto task = binding.ApplyAsync(instances, 1, [=] { return isStillCurrent; });
        ASSERT_TRUE(StepUntil([&] { return task.IsDone(); }));
        task.Result();
    }

    // Must stay the first member: the two handles below are references into it, and members are
    // initialized in the order of their declaration.
    std::shared_ptr<FeatureRegistry> registry = std::make_shared<FeatureRegistry>();
    FeatureHandle<TowerModeInstance>& tower = registry->Get<TowerModeInstance>();
    FeatureHandle<MainBattlePassInstance>& season = registry->Get<MainBattlePassInstance>();
    std::vector<FeatureStatus> changes;
    BattlePassDispatcherBinding binding;
};

// Leads one tower through announced, put off, running and finished, with a few answers in between
// that must not cause a notification.
TEST_F(BattlePassDispatcherBindingTest, HandlesFollowTheServer) {
    Apply({Instance("tower-1", FeatureState::ANTICIPATION)});
    EXPECT_EQ(tower.Status(), FeatureStatus::Anticipation);
    EXPECT_THAT(FeatureInstanceUtility::TryGetTimerString(tower),
                testing::Optional(HasSubstr("Starts in 1min")));
    EXPECT_EQ(season.Status(), FeatureStatus::Unknown);
    Apply({Instance("tower-1", FeatureState::NOT_STARTED)});
    EXPECT_EQ(tower.Status(), FeatureStatus::Inactive) << "it was put off";

    // A handle holds one instance per type, and the first in the list wins. So season-1 is kept
    // although it is finished, and season-2 is ignored with a warning although it is running.
    Apply({Instance("season-1", FeatureState::FINISHED), Instance("season-2", FeatureState::RUNNING),
           Instance("nobody-1", FeatureState::RUNNING), Instance("tower-1", FeatureState::RUNNING)});
    EXPECT_EQ(season.Instance()->FeatureDefinition().ID, "season-1");
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::IsSupersetOf({HasSubstr("ignoring InstanceId='season-2'"),
                                       HasSubstr("no config returned for InstanceId='nobody-1'")}));
    // Compares the instance itself, not its contents: when the server names the same ID again, the
    // handle keeps its object, and whoever holds it is not left with an old one.
    const auto running = tower.Instance();
    Apply({Instance("tower-1", FeatureState::RUNNING)});
    EXPECT_EQ(tower.Instance(), running);
    // The last answer no longer contained a season, which makes its handle Inactive and leaves no
    // timer to show.
    EXPECT_EQ(season.Status(), FeatureStatus::Inactive);
    EXPECT_EQ(FeatureInstanceUtility::TryGetTimerString(season), std::nullopt);

    Apply({Instance("season-1", FeatureState::RUNNING)}, false);  // an outdated answer
    EXPECT_EQ(season.Status(), FeatureStatus::Inactive);
    Apply({Instance("tower-2", FeatureState::RUNNING)});  // the next event of the tower
    // The handle has moved on to tower-2, so the old ID ends nothing.
    EXPECT_FALSE(binding.TryTerminate("tower-1"));
    EXPECT_TRUE(binding.TryTerminate("tower-2"));
    // Four changes, no more: repeating tower-1 and replacing it by tower-2 both left the status
    // Active.
    EXPECT_THAT(changes, ElementsAre(FeatureStatus::Anticipation, FeatureStatus::Inactive,
                                     FeatureStatus::Active, FeatureStatus::Finished));
}

// Covers text that is no JSON, JSON that is no object, and a Type that is missing, cut off or a
// number. The result is an empty type each time, not an exception.
TEST_F(BattlePassDispatcherBindingTest, AConfigurationWithoutATypeIsNone) {
    for (const char* config : {"", "{}", "[1]", "{\"Type\": 3}", "{\"Type\"", "tower"})
        EXPECT_EQ(BattlePassDispatcherBinding::PeekType(config), "") << config;
    EXPECT_EQ(BattlePassDispatcherBinding::PeekType("{\"Type\": \"tower\"}"), "tower");
}

}  // namespace
}  // namespace ombrik
