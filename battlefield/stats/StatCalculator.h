#pragma once

#include "battlefield/stats/Stat.h"

namespace ombrik {

class GearSerializer;

// The numbers that players see of a gear.
class StatCalculator {
public:
    // Only the stats that the gear has, at that power.
    static StatsContainer GetStats(const GearSerializer& gear, double power);
    // Whether it counts for each second, as the damage of what burns or poisons does.
    static bool IsPerSecond(const GearSerializer& gear, StatNames stat);
};

}  // namespace ombrik
