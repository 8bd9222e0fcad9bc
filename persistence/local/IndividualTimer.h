#pragma once

#include <optional>
#include <string>

#include "platform/data/DateTime.h"
#include "platform/data/Described.h"

namespace ombrik {

// A timer as older versions of the game saved it.
struct IndividualTimer {
    DESCRIBED_RECORD(IndividualTimer)
    // Reads a date in the format of those versions.
    static std::optional<DateTime> ParseDate(const std::string& text);
    // Reads both dates; false when that can't be done.
    bool InitializeAfterLoad();

    std::string SaveTag;
    std::string TimerStartString;
    std::string TimerEndString;
    DateTime TimerStartTime;
    DateTime TimerEndTime;
};

}  // namespace ombrik
