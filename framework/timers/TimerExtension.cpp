/*
 * Turns a time span into display text, either as a clock or as a short list of counted units.
 */
#include "framework/timers/TimerExtension.h"

#include <cmath>

#include "platform/data/Format.h"

namespace ombrik {

std::string TimerExtension::Format(TimeSpan span, bool forceFullString) {
    if (span.TotalSeconds() < 60 && !forceFullString)
        return ombrik::Format("{0}sec", std::floor(span.TotalSeconds()));
    // Uses total hours, so days are folded in: 1 day, 2 hours, 3 minutes and 4 seconds give
    // 26:03:04. When forced, 45 seconds give 0:00:45.
    if (span.TotalHours() >= 1 || forceFullString) {
        return ombrik::Format("{0}:{1:00}:{2:00}", std::floor(span.TotalHours()), span.Minutes(),
                              span.Seconds());
    }
    return ombrik::Format("{0}:{1:00}", span.Minutes(), span.Seconds());
}

std::string TimerExtension::GetConciseDisplayString(TimeSpan span, Timer::Display display, int maximumUnits,
                                                    float sizePercentage) {
    struct Unit {
        int Count;
        const char* Short;
        const char* Long;
    };
    // The doubled braces come out of this first formatting as single ones, which the loop then
    // fills for each unit.
    const std::string pattern =
        sizePercentage == 100 ? "{0}{1}" : ombrik::Format("{{0}}<size={0}%>{{1}}</size>", sizePercentage);
    std::string text;
    for (const Unit& unit : {Unit{span.Days(), "d", "day"}, Unit{span.Hours(), "h", "hr"},
                             Unit{span.Minutes(), "m", "min"}, Unit{span.Seconds(), "s", "sec"}}) {
        // The count is tested first, so empty units don't use up the maximum: 1 day, 5 minutes and
        // 9 seconds with a maximum of 2 give "1d 5m". A zero span gives an empty text.
        if (unit.Count <= 0 || maximumUnits-- <= 0) continue;
        if (!text.empty()) text += ' ';
        text +=
            ombrik::Format(pattern, unit.Count, display == Timer::Display::Short ? unit.Short : unit.Long);
    }
    return text;
}

}  // namespace ombrik
