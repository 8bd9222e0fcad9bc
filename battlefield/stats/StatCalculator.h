#pragma once

#include "battlefield/stats/Stat.h"

namespace ombrik {

class GearSerializer;

// The numbers that players see of a gear.
class StatCalculator {
public:
    // Only the stats that the gear has, at that power.
    static StatsContainer GetStats(const GearSerializer& gear, double power);
};

}  // namespace ombrik
