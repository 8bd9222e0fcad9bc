#pragma once

#include <string>

#include "platform/data/DateTime.h"

namespace ombrik::Tesker {

// A pause of some hours.
class CooldownTracker {
public:
    CooldownTracker() = default;
    explicit CooldownTracker(int hours) : _durationInHours(hours) {}

    // `message` says how much of the pause is over.
    bool IsInCooldown(DateTime at, std::string& message) const;
    void SetCooldownStartDate(DateTime date) { _startDate = date; }  // a date that isn't set ends the pause
    void SetCooldownDurationInHours(int hours) { _durationInHours = hours; }

private:
    int _durationInHours = 0;
    DateTime _startDate;
};

}  // namespace ombrik::Tesker
