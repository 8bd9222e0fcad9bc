#pragma once

#include <map>
#include <vector>

#include "playtest/levels/RunReport.h"
#include "playtest/players/Player.h"

namespace ombrik {

// Prints what a day, a week and a season bring beside the campaign, in gems' worth, to players of each skill who play half an hour
// on five days a week. Their runs say how much of that they do.
void PrintSeason(const std::map<PlayerSkill, std::vector<RunReport>>& runs);

}  // namespace ombrik
