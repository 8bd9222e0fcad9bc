/*
 * Checks the time that game code reads while it passes from the local clock to a server's. A
 * loopback server answers first without a time and then with 5000, and engine steps move time on
 * in between. The expected values add up from step to step, so the order of the checks matters.
 */
#include "common/TrustedTime.h"

#include <gmock/gmock.h>

#include <limits>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/LoopbackServer.h"
#include "tests/StepUntil.h"

namespace ombrik {
namespace {

// An answer without a time changes nothing.
TEST(TrustedTimeTest, FollowsTheServerAndRealTime) {
    Engine::Reset();
    LogCapture log;
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(1000); });
    LoopbackServer server([answers = 0](const LoopbackServer::Request&) mutable {
        return LoopbackServer::Answer(
            "200 OK", answers++ == 0 ? R"({"message": "maintenance"})" : R"({"epoch_seconds": 5000})");
    });
    const auto holder = SceneObject::Create("time");
    // The object stays inactive until the endpoint has been read, so the component is not enabled
    // without an address to ask.
    holder->SetActive(false);
    const auto clock = holder->AddComponent<TrustedTime>();
    JsonReader().Read(*clock, Json::Parse("{\"serverEndpoint\": \"" + server.Url("/v2/server_time") + "\"}"));
    holder->SetActive(true);
    EXPECT_EQ(TrustedTime::Timestamp(), 1000);

    Engine::Step(1);
    ASSERT_TRUE(StepUntil([&] { return log.Contains(LogLevel::Error, "there is no time in it"); }, 0));
    // The replaced UTC clock stands still at 1000, so the one second comes from the engine step.
    // Waiting for the answer adds nothing.
    EXPECT_EQ(TrustedTime::Timestamp(), 1001);
    EXPECT_FALSE(TrustedTime::Trusted());

    Engine::Step(4 * 3600);
    ASSERT_TRUE(StepUntil(&TrustedTime::Trusted, 0));
    EXPECT_EQ(TrustedTime::Timestamp(), 5000);
    Clock::SetTimeScale(0);
    Engine::Step(10);
    EXPECT_EQ(TrustedTime::Timestamp(), 5010);
    // The moment itself does not count as expired, only a later one does.
    EXPECT_FALSE(TrustedTime::IsExpired(5010));
    EXPECT_TRUE(TrustedTime::IsExpired(5009));
    EXPECT_EQ(TrustedTime::GetRemainingTimeFormatted(5010 + 3725, "HH:mm:ss"), "01:02:05");
    EXPECT_EQ(TrustedTime::GetRemainingTimeFormatted(1, "HH:mm:ss"), "00:00:00");
    EXPECT_FALSE(TrustedTime::DebugUsed());
    TrustedTime::DEBUG_addTime(TimeSpan::FromHours(1));
    EXPECT_EQ(TrustedTime::Timestamp(), 8610);
    EXPECT_TRUE(TrustedTime::DebugUsed());
    // The largest value leaves no room for a further second. A sum that wrapped round would be
    // negative and fail the check below.
    TrustedTime::Synchronise(std::numeric_limits<std::int64_t>::max(), 0);
    EXPECT_GT(TrustedTime::Timestamp(), 8610);
    Engine::Reset();
}

}  // namespace
}  // namespace ombrik
