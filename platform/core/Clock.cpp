/*
 * Keeps the frame times, the time scale and the calendar overrides in one static state, which the
 * accessors read. Frame times move only when a frame begins: BeginFrame advances game time through
 * BeginGameStep and then adds the real time, while BeginGameStep alone leaves the total of real
 * time as it was. The calendar is independent of frames and asks the system at each call unless a
 * replacement is set.
 */
#include "platform/core/Clock.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ctime>
#include <utility>

#include "platform/core/GameStep.h"

namespace ombrik {

namespace {

struct State {
    double DeltaTime = 0;
    double Time = 0;
    double UnscaledDeltaTime = 0;
    double UnscaledTime = 0;
    double TimeScale = 1;
    std::int64_t FrameCount = 0;
    int TargetFrameRate = 60;
    std::function<DateTime()> UtcNow;
    std::function<TimeSpan(DateTime)> LocalOffset;
};

State state;

}  // namespace

double Clock::DeltaTime() { return state.DeltaTime; }
double Clock::Time() { return state.Time; }
double Clock::UnscaledDeltaTime() { return state.UnscaledDeltaTime; }
double Clock::UnscaledTime() { return state.UnscaledTime; }
double Clock::FixedDeltaTime() { return 0.02; }
std::int64_t Clock::FrameCount() { return state.FrameCount; }
double Clock::TimeScale() { return state.TimeScale; }
// NaN fails the first comparison and infinity the second check, so both stop game time.
void Clock::SetTimeScale(double scale) { state.TimeScale = scale > 0 && std::isfinite(scale) ? scale : 0; }
int Clock::TargetFrameRate() { return state.TargetFrameRate; }
void Clock::SetTargetFrameRate(int rate) { state.TargetFrameRate = std::max(rate, 0); }

DateTime Clock::UtcNow() {
    if (state.UtcNow) return state.UtcNow();
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    // Ticks of 100 nanoseconds: 1.5 seconds become 15,000,000.
    const auto ticks =
        std::chrono::duration_cast<std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>>(
            sinceEpoch);
    return DateTime::UnixEpoch() + TimeSpan::FromTicks(ticks.count());
}

TimeSpan Clock::LocalOffset(DateTime utc) {
    if (state.LocalOffset) return state.LocalOffset(utc);
    const std::time_t seconds = utc.ToUnixSeconds();
    std::tm local{};
    localtime_r(&seconds, &local);
    // Seconds east of UTC at that moment, daylight saving included: 7200 for two hours ahead.
    return TimeSpan::FromSeconds(static_cast<double>(local.tm_gmtoff));
}

void Clock::ReplaceUtc(std::function<DateTime()> now) { state.UtcNow = std::move(now); }

void Clock::ReplaceLocalOffset(std::function<TimeSpan(DateTime)> offset) {
    state.LocalOffset = std::move(offset);
}

void Clock::BeginFrame(double seconds, double longest) {
    // Has to come first, as it zeroes the real delta set below. With 0.5 seconds, a `longest` of
    // 0.1 and a scale of 2, game time gains 0.2 and real time 0.5.
    BeginGameStep(std::min(seconds, longest));
    state.UnscaledDeltaTime = seconds;
    state.UnscaledTime += seconds;
}

void BeginGameStep(double seconds) {
    ++state.FrameCount;
    state.UnscaledDeltaTime = 0;
    state.DeltaTime = seconds * state.TimeScale;
    state.Time += state.DeltaTime;
}

void Clock::Reset() { state = State(); }

}  // namespace ombrik
