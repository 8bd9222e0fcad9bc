/*
 * Turns the two date texts of an old timer into times, trying a month-first format before ISO.
 */
#include "persistence/local/IndividualTimer.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IndividualTimer, SaveTag, TimerStartString, TimerEndString)

std::optional<DateTime> IndividualTimer::ParseDate(const std::string& text) {
    const auto date = DateTime::TryParse(text, "MM/dd/yyyy HH:mm:ss");
    return date ? date : DateTime::TryParseIso(text);
}

bool IndividualTimer::InitializeAfterLoad() {
    const auto start = ParseDate(TimerStartString);
    const auto end = ParseDate(TimerEndString);
    // Checked before either time is assigned, so that a failure leaves both as they were.
    if (!start || !end) return false;
    TimerStartTime = *start;
    TimerEndTime = *end;
    return true;
}

}  // namespace ombrik
