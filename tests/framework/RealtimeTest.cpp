/*
 * Tests the clock that takes its time from web servers, and the debug clock that shifts it. A
 * local server gives good, unreadable, failing or no answers depending on the path, and the
 * device's clock is fixed at noon, so time only goes on with the engine's steps and the expected
 * values can be exact.
 */
#include "framework/Realtime.h"

#include <gmock/gmock.h>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/system/LoopbackServer.h"
#include "platform/system/Preferences.h"
#include "tests/StepUntil.h"

namespace ombrik {
namespace {

class RealtimeTest : public testing::Test {
protected:
    RealtimeTest() {
        Engine::Reset();
        Clock::ReplaceUtc([] { return DateTime(2024, 5, 1, 12); });
    }
    ~RealtimeTest() override { Engine::Reset(); }
};

// Answers like the kind of time server that the path names.
std::optional<std::string> AnswerLike(const LoopbackServer::Request& request) {
    if (request.Target() == "/good")
        return LoopbackServer::Answer("200 OK", "", "Date: Wed, 01 May 2024 15:30:00 GMT\r\n");
    if (request.Target() == "/lies") return LoopbackServer::Answer("200 OK", "", "Date: soon\r\n");
    if (request.Target() == "/fails") return LoopbackServer::Answer("503 Service Unavailable", "");
    return std::nullopt;  // never answers
}

TEST_F(RealtimeTest, TakesTheTimeOfTheFirstServerThatKnowsIt) {
    LoopbackServer server(&AnswerLike);
    LogCapture log;
    Engine::Step(10);  // the game runs already
    const auto clock =
        RealTimeSource::Start({server.Url("/lies"), server.Url("/fails"), "http://127.0.0.1:1/",
                               server.Url("/hangs"), server.Url("/good")});
    // Ten seconds have been stepped already, but the clock starts from the device's time at its
    // own start and doesn't add them.
    EXPECT_EQ(clock->UtcNow(), DateTime(2024, 5, 1, 12));
    bool isReady = false;
    clock->SubscribeOnInitFinishedEventInternal([&] { isReady = true; });
    ASSERT_TRUE(StepUntil([&] { return isReady; }, 0.5));
    const DateTime synchronised = clock->UtcNow();
    // Only a lower bound, as some steps may pass between the answer and this reading.
    EXPECT_GE(synchronised, DateTime(2024, 5, 1, 15, 30));
    // With the time scale at zero the clock still gains the full ten seconds, so it follows
    // unscaled time.
    Clock::SetTimeScale(0);
    Engine::Step(10);
    EXPECT_EQ(clock->UtcNow() - synchronised, TimeSpan::FromSeconds(10));
}

TEST_F(RealtimeTest, WithoutAnAnswerTheDevicesTimeGoesOn) {
    LoopbackServer server(&AnswerLike);
    LogCapture log;
    const auto clock =
        RealTimeSource::Start({server.Url("/lies"), server.Url("/fails"), "http://127.0.0.1:1/"});
    ASSERT_TRUE(StepUntil([&] { return clock->IsInitialized(); }, 0.5));
    const auto failed =
        testing::HasSubstr("Failed to synchronize network time from any NTP server. Using device UTC.");
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::ElementsAre(testing::HasSubstr("127.0.0.1:1/"), failed, failed, failed));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Failed to parse Date header: soon"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, ": ServiceUnavailable"));
    // After the failure the clock counts as initialized and runs on from noon by the unscaled
    // time.
    EXPECT_EQ(clock->UtcNow(), DateTime(2024, 5, 1, 12) + TimeSpan::FromSeconds(Clock::UnscaledTime()));
}

TEST_F(RealtimeTest, TheDebugClockKeepsItsShiftOverRestarts) {
    const auto device = RealTimeSource::Start({});
    {
        // The inner block stands for a first run of the game. The two hours are stored in the
        // preferences, so the clock created after it starts at 14:00 as well.
        CheatTimeSource clock(device);
        clock.FastForward(TimeSpan::FromHours(1));
        clock.FastForward(TimeSpan::FromHours(1));
        EXPECT_EQ(clock.UtcNow(), DateTime(2024, 5, 1, 14));
    }
    CheatTimeSource clock(device);
    EXPECT_EQ(clock.UtcNow(), DateTime(2024, 5, 1, 14));
    clock.SetManualTime(DateTime(2030, 1, 1));
    Engine::Step(10);
    EXPECT_EQ(clock.UtcNow(), DateTime(2030, 1, 1, 0, 0, 10));
    // A new clock begins at the stored manual time; the ten seconds that the other one has run
    // since are not saved.
    EXPECT_EQ(CheatTimeSource(device).UtcNow(), DateTime(2030, 1, 1));
    clock.Reset();
    EXPECT_FALSE(Preferences::Has("CheatTime_ManualUtc"));
    // The default of -1 tells a stored mode of 0 from a missing entry.
    EXPECT_EQ(Preferences::GetInt("CheatTime_Mode", -1), 0);
}

}  // namespace
}  // namespace ombrik
