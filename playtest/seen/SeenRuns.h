#pragma once

#include <string>

namespace ombrik {

// What players see and get in the campaign, with a boss and in the tower, from fight to fight and home again.
std::string TellCampaign();
std::string TellLaterLevels();
std::string TellBossRuns();
std::string TellTouchesInRun(bool isTower);
std::string TellTowerRuns();

}  // namespace ombrik
