#pragma once

#include <cstdint>
#include <functional>
#include <limits>

#include "platform/data/DateTime.h"

namespace ombrik {

// The one clock of the game. Frame times are set by the frame loop, or by a test that steps frames by hand;
// the calendar can be replaced too. All times are in seconds.
class Clock {
public:
    // Game time: the time scale stretches it and, at 0, stops it.
    static double DeltaTime();
    static double Time();
    // Real time, as sampled at the start of the frame.
    static double UnscaledDeltaTime();
    static double UnscaledTime();

    static double FixedDeltaTime();
    static std::int64_t FrameCount();
    static double TimeScale();
    static void SetTimeScale(double scale);  // negative ones and what is no number count as 0

    // Frames a second that the loop aims at in a window; 0 for as many as possible.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int rate);

    // The device's clock and time zone.
    static DateTime UtcNow();
    static TimeSpan LocalOffset(DateTime utc);
    static DateTime LocalNow() { return UtcNow() + LocalOffset(UtcNow()); }

    // For tests; an empty function brings the device's own back.
    static void ReplaceUtc(std::function<DateTime()> now);
    static void ReplaceLocalOffset(std::function<TimeSpan(DateTime utc)> offset);

    // For the frame loop: begins a frame that lasts `seconds` of real time, of which game time takes part in at
    // most `longest`.
    static void BeginFrame(double seconds, double longest = std::numeric_limits<double>::infinity());
    // Back to frame 0, scale 1 and the device's calendar.
    static void Reset();
};

}  // namespace ombrik
