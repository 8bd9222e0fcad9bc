#pragma once

#include <map>
#include <vector>

#include "playtest/levels/RunReport.h"
#include "playtest/players/Player.h"

namespace ombrik {

// Prints what a minute of losing on purpose pays in each level, and what a minute of playing does, by the runs of idle and
// plain players. Returns whether losing pays less than a third everywhere.
bool PrintPay(const std::map<PlayerSkill, std::vector<RunReport>>& runs);

}  // namespace ombrik
