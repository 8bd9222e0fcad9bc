/*
 * Reports odd values in remote records to the log, with the record's type and the place of the
 * value. Nothing is changed or thrown.
 */
#include "common/config/Nonsense.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "platform/data/Type.h"

namespace ombrik {

void LogNonsense(const IRemoteConfig& record, std::string_view place, std::string_view what) {
    Log::Warning(Format("Remote configuration of {0}: {1}: {2}", record.GetType().Name(), place, what));
}

void CheckDays(const IRemoteConfig& record, std::string_view place, const std::vector<std::string>& days) {
    static const std::vector<std::string> week{"sunday",   "monday", "tuesday", "wednesday",
                                               "thursday", "friday", "saturday"};
    // The comparison is exact, so "Monday" with a capital is reported too. Each unknown text gets
    // a warning of its own, with a suggestion drawn from the week.
    for (const std::string& day : days)
        if (std::ranges::find(week, day) == week.end())
            LogNonsense(record, place, "there is no day \"" + day + "\"" + DidYouMean(day, week));
}

}  // namespace ombrik
