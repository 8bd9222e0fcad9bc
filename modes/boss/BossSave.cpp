#include "modes/boss/BossSave.h"

#include "modes/boss/BossModeConfig.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BossSave, BossProgress, BossHardModeLevel, BossUnlockShown, LastTimeBossWon, TicketsBoughtToday,
         FirstTimePlaying, LastPlayedBoss, LastTimeTicketClaimed)

namespace {

int ValueOf(const OrderedMap<std::string, int>& values, const std::string& key) {
    return values.contains(key) ? values.at(key) : 0;
}

}  // namespace

int BossSave::GetLevel(const std::string& levelID) const { return ValueOf(BossProgress, levelID); }
int BossSave::GetHardModeLevel(const std::string& bossId) const { return ValueOf(BossHardModeLevel, bossId); }

void BossSave::IncrementBossLevel(const std::string& levelID) {
    ++BossProgress[levelID];
    Save();
}

void BossSave::ResetBossLevel(const std::string& levelID) {
    BossProgress[levelID] = 0;
    Save();
}

void BossSave::IncrementHardModeLevel(const std::string& bossId) {
    ++BossHardModeLevel[bossId];
    Save();
}

void BossSave::SetLastPlayedBoss(const std::string& bossId) {
    LastPlayedBoss = bossId;
    Save();
}

int BossSave::GetNumberBossKilled(const BossesConfig& config) const {
    int killed = 0;
    for (const auto& [id, levels] : BossProgress) killed += levels;
    for (const auto& [id, tier] : BossHardModeLevel) {
        if (const auto* boss = config.TryGetBoss(id)) killed += tier * boss->NbLevelsPerHardcoreMode;
    }
    return killed;
}

}  // namespace ombrik
