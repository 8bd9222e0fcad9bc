#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "persistence/ServerBaseData.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

struct BossesConfig;

// Progress in the boss missions, by the LevelID of each.
class BossSave : public ServerBaseData {
    DESCRIBED_CLASS(BossSave, ServerBaseData)

public:
    void IncrementBossLevel(const std::string& levelID);
    void ResetBossLevel(const std::string& levelID);
    void IncrementHardModeLevel(const std::string& bossId);
    int GetLevel(const std::string& levelID) const;
    int GetHardModeLevel(const std::string& bossId) const;
    void SetLastPlayedBoss(const std::string& bossId);
    int GetNumberBossKilled(const BossesConfig& config) const;  // levels won in all tiers

    OrderedMap<std::string, int> BossProgress;  // levels won in the present tier, by LevelID
    OrderedMap<std::string, int> BossHardModeLevel;
    OrderedMap<std::string, bool> BossUnlockShown;
    std::int64_t LastTimeBossWon = 0;  // ticks; the tickets' timer counts from it
    int TicketsBoughtToday = 0;
    bool FirstTimePlaying = false;  // despite the name: whether the first tickets were granted
    std::optional<std::string> LastPlayedBoss;
    std::int64_t LastTimeTicketClaimed = 0;  // always 0, since LastTimeBossWon is used
};

}  // namespace ombrik
