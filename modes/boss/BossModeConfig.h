#pragma once

#include <string>
#include <vector>

#include "items/currencies/TicketSubServiceBase.h"
#include "items/rewards/Rewards.h"

namespace ombrik {

struct BossRewardData {
    DESCRIBED_RECORD(BossRewardData)
    operator IReward() const;
    void OnRead() const;  // refuses items that the game doesn't have

    ItemNames Item{};
    double Amount = 0;
    bool WinOnly = false;
    int Rarity = 0;  // of gears that aren't named
};

struct BossLevel {
    DESCRIBED_RECORD(BossLevel)
    int Level = 0;
    int NumberOfFights = 0;
    // Multiply the health of the boss himself, that of the mini-boss on the way to him, and the power of all enemies.
    // Each tier has its own.
    float BossHealth = 1, MiniBossHealth = 1, EnemyPower = 1;
    // Multiplies that power fight by fight; the last value holds for all later fights.
    std::vector<float> FightPower{1};
    std::vector<BossRewardData> Rewards;  // unused: the rewards are those of the boss
    int TicketCost = 5;
    int TicketRestore = 5;

    void OnRead() const;  // refuses health and power that aren't above 0, and a table without fights
};

// The levels of a boss form tiers. The rewards continue from tier to tier.
struct BossInfo {
    DESCRIBED_RECORD(BossInfo)
    std::string Name;        // the LevelID of its mission
    int LockedDuration = 0;  // after a victory, in seconds
    int NbLevelsPerHardcoreMode = 10;
    std::vector<BossLevel> Levels;
    std::vector<std::vector<BossRewardData>> Rewards;
    int NextChapterUnlockLevel = 5;  // victories that unlock the next boss

    void OnRead() const;  // refuses tiers without levels

    // The rarest reward first. Empty beyond the last row.
    std::vector<IReward> GetRewards(bool isWin, int levelIndex) const;
};

// All bosses, in the order in which they are unlocked.
struct BossesConfig : ITicketConfig {
    DESCRIBED_RECORD(BossesConfig)
    std::vector<ombrik::BossInfo> BossInfo;
    int MaxTicketCapping = 60;
    int InitialAmountOfTickets = 10;
    int FreeTicketIntervalHours = 0, FreeTicketIntervalMinutes = 15, FreeTicketIntervalSeconds = 0;
    int MaxHardModeLevel = 4;  // number of tiers

    int GetInitialAmountOfTickets() const override { return InitialAmountOfTickets; }
    int GetMaxTicketCapping() const override { return MaxTicketCapping; }
    TimeSpan GetRestoreTimeSpan() const override {
        return TimeSpan::FromHours(FreeTicketIntervalHours) +
               TimeSpan::FromMinutes(FreeTicketIntervalMinutes) +
               TimeSpan::FromSeconds(FreeTicketIntervalSeconds);
    }
    const ombrik::BossInfo* TryGetBoss(const std::string& name) const;  // ignores upper and lower case
};

}  // namespace ombrik
