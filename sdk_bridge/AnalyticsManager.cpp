/*
 * Owns the list of analytics events that other code raises and listens to, and itself feeds one of
 * them: a frame hook counts slow frames and reports them about once a minute.
 */
#include "sdk_bridge/AnalyticsManager.h"

#include "platform/core/Clock.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

AnalyticsManager::EventList eventList;

// Counts long frames since the start of the game.
struct Stutter {
    PerformanceMetricsAnalyticsInfo Frames;
    double ReportedAt = 0;
};
Stutter stutter;

const FrameHook countStutter(FramePhase::Input, 102, [] {
    constexpr double bad = 1.0 / 20, terrible = 1.0 / 5, betweenReports = 60;  // seconds
    const double seconds = Clock::UnscaledDeltaTime();
    // A frame of 0.25 seconds counts as terrible only, one of 0.1 as bad, and one of exactly 0.05
    // as neither.
    if (seconds > terrible)
        ++stutter.Frames.TerribleFrames;
    else if (seconds > bad)
        ++stutter.Frames.BadFrames;
    if (Clock::UnscaledTime() - stutter.ReportedAt < betweenReports) return;
    stutter.ReportedAt = Clock::UnscaledTime();
    // The counts aren't cleared after a report, so each one carries the totals so far.
    eventList.OnTrackPerformanceMetricsEvent.RaiseGuarded("AnalyticsManager", stutter.Frames);
});

const ResetHook reset([] {
    // Replacing the list also drops its listeners, so they have to be added again after a reset.
    eventList = AnalyticsManager::EventList();
    stutter = {};
});

}  // namespace

AnalyticsManager::EventList& AnalyticsManager::Events() { return eventList; }

}  // namespace ombrik
