#pragma once

#include <string>

#include "platform/data/DateTime.h"

namespace ombrik::Tesker {

// A pause of some hours.
class CooldownTracker {
public:
    CooldownTracker() = default;
    explicit CooldownTracker(int hours) : _durationInHours(hours) {}

    // Says in the message how far it is.
    bool IsInCooldown(DateTime at, std::string& message) const;
    void SetCooldownStartDate(DateTime date) { _startDate = date; }  // one that isn't set ends it
    void SetCooldownDurationInHours(int hours) { _durationInHours = hours; }

private:
    int _durationInHours = 0;
    DateTime _startDate;
};

}  // namespace ombrik::Tesker
