/*
 * Tests timers that live in a TimerManager and are also kept in a save, so that they go on while
 * the game is closed. The fixture moves the engine's time with Pass and collects in notes what
 * ended timers tell. Some tests put entries into the save and call LoadTimers, as a start of the
 * game would. The last test covers only the texts of countdowns.
 */
#include "persistence/timers/TimerManager.h"

#include <gmock/gmock.h>

#include "framework/Realtime.h"
#include "persistence/records/TimerSave.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/system/LoopbackServer.h"
#include "platform/system/Preferences.h"
#include "tests/StepUntil.h"

namespace ombrik {

// Gives each manager a save of its own, which tests can fill and inspect.
class SavedTimers : public TimerManager {
    DESCRIBED_CLASS(SavedTimers, TimerManager)
public:
    TimerSave Save;

protected:
    // GetSave is const, but the manager has to write to the save it returns, hence the cast.
    Ref<TimerSave> GetSave() const override { return const_cast<TimerSave*>(&Save); }
};
DESCRIBE(SavedTimers)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TimerManagerTest : public testing::Test {
protected:
    TimerManagerTest() {
        Engine::Reset();
        // The time should be known before the manager starts, because timers are judged by it.
        StepUntil([] { return Realtime::IsKnown(); }, 1);
        manager.InitializeAsync().Forget();
    }
    ~TimerManagerTest() override { Engine::Reset(); }

    // Update gets 0, so the timers must take the passed time from the clock and not from this
    // argument.
    void Pass(double seconds) {
        Engine::Step(seconds);
        manager.Update(0);
    }
    std::shared_ptr<Timer> Make(const std::string& tag, double seconds) {
        const auto timer = manager.New(TimeSpan::FromSeconds(seconds), tag);
        // Notes the state at the moment of the call: whether the manager still finds the timer and
        // whether the save still has it. "chest gone" therefore means that it had left both.
        timer->OnComplete.Add([this](const Timer& ended) {
            notes.push_back(ended.Tag() + (manager.TryGet(ended.Tag()) ? " live" : " gone") +
                            (manager.Save.NewTimers.contains(ended.Tag()) ? " saved" : ""));
        });
        return timer;
    }

    SavedTimers manager;
    std::vector<std::string> notes;
};

TEST_F(TimerManagerTest, ATimerEndsOnceAndLeavesTheSaveBeforeItTells) {
    const auto chest = Make("chest", 60);
    EXPECT_TRUE(manager.Save.NewTimers.contains("chest"));
    Pass(59);
    EXPECT_EQ(chest->TimeLeft(), TimeSpan::FromSeconds(1));
    EXPECT_THAT(notes, IsEmpty());
    Pass(1.5);
    // The timer ended at 60.5 seconds. Neither another update nor a direct Complete may tell of it
    // again.
    Pass(1.5);
    chest->Complete();
    EXPECT_THAT(notes, ElementsAre("chest gone"));
    EXPECT_TRUE(chest->IsComplete());
}

TEST_F(TimerManagerTest, AHandlerMayRemoveTheOthers) {
    Make("first", 60);
    Make("second", 5);
    // After 10 seconds both second and last are due, and last is expected to end first. Its
    // handler removes second before its turn, so second must not tell, and the manager has to cope
    // with timers vanishing while it goes through them.
    Make("last", 5)->OnComplete.Add([this](Timer&) {
        manager.RemoveTimer("first");
        manager.RemoveTimer("second");
    });
    Pass(10);
    EXPECT_THAT(notes, ElementsAre("last gone"));
    EXPECT_THAT(manager.Save.NewTimers, IsEmpty());
}

TEST_F(TimerManagerTest, EndsForEverybodyThoughAViewFails) {
    const LogCapture log;
    const auto chest = manager.New(TimeSpan::FromSeconds(5), "chest");
    // This handler fails in the same update in which the timer ends. The completion must be told
    // and the save cleared all the same.
    chest->OnUpdate.Add([](Timer&) { throw Error("no display"); });
    chest->OnComplete.Add([this](Timer&) { notes.push_back("refilled"); });
    Pass(10);
    EXPECT_THAT(notes, ElementsAre("refilled"));
    EXPECT_THAT(manager.Save.NewTimers, IsEmpty());

    // A timer that was created before a change of the account must not delete those of the next account.
    const auto old = Make("offer", 60);
    // Creates new timers from the save, so old is no longer the one that the manager has under
    // this tag.
    manager.LoadTimers();
    old->Complete();
    EXPECT_TRUE(manager.TryGet("offer"));
    EXPECT_TRUE(manager.Save.NewTimers.contains("offer"));
}

TEST_F(TimerManagerTest, GoesOnWhileTheGameIsClosed) {
    Make("hour", 3600);
    Make("minute", 60);
    SavedTimers later;
    // Another manager takes over the saved timers, as after a restart. AllTimers holds the older
    // form, with a JSON text for each timer; what can be read is carried over, the rest is
    // dropped, and the map is emptied.
    later.Save.NewTimers = manager.Save.NewTimers;
    later.Save.AllTimers = {
        {"old",
         R"({"SaveTag": "old", "TimerStartString": "01/01/2020 00:00:00", "TimerEndString": "12/31/9000 00:00:00"})"},
        {"broken", "{"}};
    // 59 minutes pass before the second manager starts. The hour then has 3600 - 3540 = 60 seconds
    // left, and the minute is long over.
    Engine::Step(59 * 60);
    later.InitializeAsync().Forget();
    EXPECT_NEAR(later.TryGet("hour")->TimeLeft().TotalSeconds(), 60, 0.01);
    EXPECT_FALSE(later.TryGet("minute"));
    EXPECT_EQ(later.TryGet("old")->EndTime(), DateTime(9000, 12, 31));
    EXPECT_THAT(later.Save.AllTimers, IsEmpty());
}

// As after a start with a clock ten years ahead. One hour remains, also after a restart.
TEST_F(TimerManagerTest, NeverTakesLongerThanItsDuration) {
    // An entry holds the end and the duration. The end lies 3650 days ahead but the duration is
    // one hour, so no more than an hour may remain.
    manager.Save.NewTimers["chest"] = {Timer::ToBinary(Clock::UtcNow() + TimeSpan::FromDays(3650)),
                                       TimeSpan::FromHours(1).Ticks()};
    manager.LoadTimers();
    Pass(1);
    EXPECT_NEAR(manager.TryGet("chest")->TimeLeft().TotalMinutes(), 60, 0.1);
    manager.LoadTimers();
    EXPECT_NEAR(manager.TryGet("chest")->TimeLeft().TotalMinutes(), 60, 0.1);
}

TEST_F(TimerManagerTest, AClockThatIsAheadEndsNone) {
    // The Date header of this answer is the true time, 9 January at 12:00, while the device's
    // clock below says 11 January.
    const LoopbackServer network([](const auto&) {
        return LoopbackServer::Answer("200 OK", "", "Date: Fri, 09 Jan 2026 12:00:00 GMT\r\n");
    });
    Preferences::SetText("TimeServers", network.Url());
    Engine::Reset();
    Clock::ReplaceUtc([] { return DateTime(2026, 1, 11); });
    // By the device's clock both timers are over. By the true time gift has an hour left, and
    // summon ended an hour ago.
    manager.Save.NewTimers["gift"] = {Timer::ToBinary(DateTime(2026, 1, 9, 13, 0, 0)),
                                      TimeSpan::FromHours(24).Ticks()};
    manager.Save.NewTimers["summon"] = {Timer::ToBinary(DateTime(2026, 1, 9, 11, 0, 0)),
                                        TimeSpan::FromHours(24).Ticks()};
    manager.LoadTimers();
    // As long as the true time is unknown, neither may end, or gift would be given too early.
    for (const char* tag : {"gift", "summon"}) {
        ASSERT_TRUE(manager.TryGet(tag));
        EXPECT_FALSE(manager.TryGet(tag)->IsComplete());
    }
    ASSERT_TRUE(StepUntil(
        [&] {
            // The manager is updated during the wait too, so a timer that ends too soon would be
            // missed below.
            manager.Update(0);
            return Realtime::IsKnown();
        },
        0.01));
    Pass(1);
    EXPECT_FALSE(manager.TryGet("summon"));
    ASSERT_TRUE(manager.TryGet("gift"));
    EXPECT_NEAR(manager.TryGet("gift")->TimeLeft().TotalMinutes(), 60, 1);
    // Preferences outlast the engine's reset, so later tests would otherwise ask this server for
    // the time.
    Preferences::Delete("TimeServers");
}

TEST(TimerExtensionTest, ShowsCountdownsAsPlayersReadThem) {
    const auto clock = [](double seconds, bool isFull = false) {
        return TimerExtension::Format(TimeSpan::FromSeconds(seconds), isFull);
    };
    // Seconds are cut off, not rounded. The full form shows hours even when they are 0, and hours
    // go on beyond 24 instead of turning into days.
    EXPECT_EQ(clock(59.9), "59s");
    EXPECT_EQ(clock(60), "1:00");
    EXPECT_EQ(clock(45, true), "0:00:45");
    EXPECT_EQ(clock(26 * 3600 + 303), "26:05:03");
    const auto concise = [](double seconds, Timer::Display display, int units, float size) {
        return TimerExtension::GetConciseDisplayString(TimeSpan::FromSeconds(seconds), display, units, size);
    };
    // 90061 seconds are 86400 + 3600 + 60 + 1, one of each unit. 86730 are a day and 330 seconds:
    // the hours are 0 and take up no place, so the minutes are the second unit and the last 30
    // seconds are dropped. A size below 100 shrinks only the unit's letter.
    EXPECT_EQ(concise(90061, Timer::Display::Long, 4, 100), "1d 1h 1min 1s");
    EXPECT_EQ(concise(86730, Timer::Display::Short, 2, 100), "1d 5min");
    EXPECT_EQ(concise(90061, Timer::Display::Short, 1, 80), "1<size=80%>d</size>");
    EXPECT_EQ(concise(0, Timer::Display::Short, 2, 100), "");
}

}  // namespace
}  // namespace ombrik
