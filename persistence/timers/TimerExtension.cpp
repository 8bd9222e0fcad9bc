/*
 * Turns time spans into texts for players, either as digits with colons or as counts with
 * translated unit names.
 */
#include "persistence/timers/TimerExtension.h"

#include <cmath>

#include "common/localization/Localization.h"
#include "platform/data/Format.h"

namespace ombrik {

std::string TimerExtension::Format(TimeSpan span, bool forceFullString) {
    if (span.TotalSeconds() < 60 && !forceFullString)
        return ombrik::Format("{0}{1}", std::floor(span.TotalSeconds()),
                              Localization::GetRawTranslation("l_time_sec"));
    if (span.TotalHours() >= 1 || forceFullString) {
        // The hours include whole days, while minutes and seconds are remainders: 1 day, 2 h, 5
        // min and 3 s give "26:05:03".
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
    // Doubled braces come out of this first Format as single ones: 50 gives
    // "{0}<size=50%>{1}</size>", which is filled once for each unit shown.
    const std::string pattern =
        sizePercentage == 100 ? "{0}{1}" : ombrik::Format("{{0}}<size={0}%>{{1}}</size>", sizePercentage);
    std::string text;
    for (const Unit& unit :
         {Unit{span.Days(), "l_time_d", "l_time_day"}, Unit{span.Hours(), "l_time_h", "l_time_hr"},
          Unit{span.Minutes(), "l_time_m", "l_time_min"}, Unit{span.Seconds(), "l_time_s", "l_time_sec"}}) {
        // The order of the tests matters: a unit of 0 fails the first and doesn't use up the
        // maximum. With a maximum of 2, 1 day, 5 min and 9 s show days and minutes.
        if (unit.Count <= 0 || maximumUnits-- <= 0) continue;
        if (!text.empty()) text += ' ';
        text += ombrik::Format(
            pattern, unit.Count,
            Localization::GetRawTranslation(display == Timer::Display::Short ? unit.Short : unit.Long));
    }
    return text;
}

}  // namespace ombrik
