/*
 * Keeps a UNIX time together with the real time at which it held, and works out the present from
 * the two. The pair first comes from the local clock and counts as trusted once a server's answer
 * has replaced it. Static callers and the component share this one state; the component resets it
 * on creation and, if it has an endpoint, asks that for the time at intervals.
 */
#include "common/TrustedTime.h"

#include <algorithm>

#include "common/WebRequest.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TrustedTime, _serverEndpoint)

namespace {

constexpr double ServerRefreshInSec = 14400;

struct TimeResponse {
    DESCRIBED_RECORD(TimeResponse)
    std::optional<std::int64_t> epoch_seconds;
};
DESCRIBE(TimeResponse, epoch_seconds)

struct State {
    std::int64_t EpochSeconds = 0;  // UNIX time at `Since`
    double Since = 0;               // in real time since start-up
    double LastRequest = -ServerRefreshInSec;
    bool IsTrusted = false;
    bool IsSet = false;
};

State state;
bool isDebugUsed = false;
const ResetHook reset([] {
    state = State();
    isDebugUsed = false;
});

}  // namespace

std::int64_t TrustedTime::Timestamp() {
    if (!state.IsSet) ResetTime();
    // Part seconds are cut off: 1000 at real time 5.0 gives 1002 at 7.9.
    return state.EpochSeconds + static_cast<std::int64_t>(Clock::UnscaledTime() - state.Since);
}

bool TrustedTime::Trusted() { return state.IsTrusted; }

void TrustedTime::ResetTime() {
    state = State();
    state.EpochSeconds = Clock::UtcNow().ToUnixSeconds();
    state.Since = Clock::UnscaledTime();
    // Makes a request due at once: with Since at 100 this is -14300, a full interval ago.
    state.LastRequest = state.Since - ServerRefreshInSec;
    state.IsSet = true;
}

void TrustedTime::Synchronise(std::int64_t epochSeconds, double askedAt) {
    state.EpochSeconds = DateTime::FromUnixSeconds(epochSeconds).ToUnixSeconds();  // no later than any date
    // Counts the wait for the answer as time passed: 1000, asked at 10 and received at 12, reads
    // as 1002 on arrival.
    state.Since = askedAt;
    state.IsTrusted = true;
    state.IsSet = true;
    Log::Information("[TrustedTime] Successfully synced with server time.");
}

std::int64_t TrustedTime::TimestampFromNow(TimeSpan span) {
    return Timestamp() + ToInt64(span.TotalSeconds());
}

std::string TrustedTime::ToText(std::int64_t unixTime, std::string_view format) {
    return DateTime::FromUnixSeconds(unixTime).ToText(format);
}

std::string TrustedTime::GetRemainingTimeFormatted(std::int64_t futureUnixTime, std::string_view format) {
    // With 3725 seconds left, the text is made from 01:02:05, the time of day that long after
    // midnight.
    return ToText(std::max<std::int64_t>(0, futureUnixTime - Timestamp()), format);
}

void TrustedTime::DEBUG_addTime(TimeSpan span) {
    // Still counts from the old Since, so that may move only afterwards, or the seconds passed
    // since then would be lost.
    state.EpochSeconds = TimestampFromNow(span);
    state.Since = Clock::UnscaledTime();
    isDebugUsed = true;
}

void TrustedTime::DEBUG_resetTime() {
    ResetTime();
    isDebugUsed = true;
}

bool TrustedTime::DebugUsed() { return isDebugUsed; }

void TrustedTime::OnCreated() {
    Owner()->SurviveSceneChanges();
    ResetTime();
}

void TrustedTime::Update() {
    if (_serverEndpoint.empty() || Clock::UnscaledTime() - state.LastRequest < ServerRefreshInSec) return;
    // Noted before any answer, so a failed request waits for the next interval instead of being
    // repeated each frame.
    state.LastRequest = Clock::UnscaledTime();
    Request();
}

void TrustedTime::Request() const {
    const double sentAt = Clock::UnscaledTime();
    WebRequest::Get(
        _serverEndpoint,
        [sentAt](const HttpResponse& response) {
            try {
                const auto time = ReadJson<TimeResponse>(response.Body).epoch_seconds;
                // Thrown to reach the handler below, which logs it and leaves the clock as it was.
                if (!time) throw FormatError("there is no time in it.");
                Synchronise(*time, sentAt);
            } catch (const Error& error) {
                Log::Error(std::string("[TrustedTime] Error parsing server response: ") + error.what());
            }
        },
        [](const HttpResponse& response) {
            Log::Warning("[TrustedTime] Failed to contact server. Error: " + response.ErrorText);
        });
}

}  // namespace ombrik
