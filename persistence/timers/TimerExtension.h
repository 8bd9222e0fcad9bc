#pragma once

#include <string>

#include "persistence/timers/Timer.h"

namespace ombrik {

// Remaining times as texts for players.
class TimerExtension {
public:
    // "44s", "5:03", "26:05:03"; with `forceFullString` always the last form.
    static std::string Format(TimeSpan span, bool forceFullString = false);
    static std::string Format(const Timer& timer, bool forceFullString = false) {
        return Format(timer.TimeLeft(), forceFullString);
    }
    // "1d 5min": the largest units that aren't 0. The names of the units can be written smaller than the numbers.
    static std::string GetConciseDisplayString(TimeSpan span, Timer::Display display, int maximumUnits,
                                               float sizePercentage = 100);
    static std::string GetConciseDisplayString(const Timer& timer, Timer::Display display, int maximumUnits,
                                               float sizePercentage = 100) {
        return GetConciseDisplayString(timer.TimeLeft(), display, maximumUnits, sizePercentage);
    }
};

}  // namespace ombrik
