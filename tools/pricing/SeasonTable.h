#pragma once

#include <map>
#include <vector>

#include "playtest/levels/RunReport.h"
#include "playtest/players/Player.h"

namespace ombrik {

// Prints the value in gems of the rewards that players get in a day, a week and a season, without those of the campaign.
// The players of each skill play half an hour on five days a week; the reports of their runs show how much they reach.
void PrintSeason(const std::map<PlayerSkill, std::vector<RunReport>>& runs);

}  // namespace ombrik
