#pragma once

#include <filesystem>
#include <string>

#include "common/names/TutorialId.h"
#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Makes the accounts with which a player of that skill begins each of the levels: all levels before were won once, and
// their pay is spent. They are in FOLDER/3 and so on. `number` varies the results of summons.
void MakeAccounts(const std::filesystem::path& folder, PlayerSkill skill, int number,
                  const PlaytestOptions& options);

// For a player at home: gives and spends what so many victories pay, quests and chests among it.
void SpendPayOf(int victories, bool isCareless);

// Makes one account in that folder: "rich" has everything, a number means so many won levels.
void LeaveAccount(const std::filesystem::path& folder, const std::string& kind,
                  const PlaytestOptions& options);
// Makes an account with so many won levels whose player hasn't had these lessons.
void LeaveAccount(const std::filesystem::path& folder, int level, const std::vector<TutorialId>& missing,
                  const PlaytestOptions& options);

}  // namespace ombrik
