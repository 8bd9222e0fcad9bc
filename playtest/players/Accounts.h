#pragma once

#include <filesystem>
#include <string>

#include "common/names/TutorialId.h"
#include "playtest/PlaytestOptions.h"

namespace ombrik {

// A place for the accounts of one call, which goes with it.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path operator/(const std::string& name) const { return _path / name; }

private:
    std::filesystem::path _path;
};

// Makes the account that a player of this skill has in front of each of the levels: he has won every level before it once, and
// has spent the pay. They lie in FOLDER/3 and so on. Each number has a luck of its own.
void MakeAccounts(const std::filesystem::path& folder, PlayerSkill skill, int number,
                  const PlaytestOptions& options);

// Leaves one account in that folder: "rich" has everything, and a number stands for so many levels won.
void LeaveAccount(const std::filesystem::path& folder, const std::string& kind,
                  const PlaytestOptions& options);
// One of somebody who has won so many levels, but has not had these lessons.
void LeaveAccount(const std::filesystem::path& folder, int level, const std::vector<TutorialId>& missing,
                  const PlaytestOptions& options);

}  // namespace ombrik
