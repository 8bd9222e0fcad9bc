#pragma once

#include "battlefield/stats/Stat.h"

namespace ombrik {

class Gear;

// The numbers that players see of a gear that they own.
class StatCalculator {
public:
    // Only those that the gear has, at that power.
    static StatsContainer GetStats(const Gear& gear, double power);
};

}  // namespace ombrik
