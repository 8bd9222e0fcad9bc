#pragma once

#include <string>
#include <vector>

#include "common/config/IABTest.h"
#include "items/currencies/TicketSubServiceBase.h"
#include "items/definitions/StatModifier.h"
#include "items/rewards/Rewards.h"
#include "run/config/BossAndRevive.h"

namespace ombrik {

// The contents of a tower. Floors are identified by their index in the list, from 0 at the bottom.

struct TowerModeReward {
    DESCRIBED_RECORD(TowerModeReward)
    std::vector<PendingReward> LevelRewards;
};

struct TowerModeFloorData {
    DESCRIBED_RECORD(TowerModeFloorData)
    int FloorIndex = 0;         // the number that players see
    bool IsCheckpoint = false;  // a run ends here
    bool PremiumShop = false;
    int TroopSetIndex = 0;
    int CoinReward = 0;
    // One for each tier of players; the tower's pass pays, not these.
    std::vector<TowerModeReward> LevelRewards;
    float PortalHealthMultiplier = 0;
    // Timing and size of its sub-waves; see FightRules.h.
    float DelayBetweenEnemyMin = 0.1f, DelayBetweenEnemyMax = 0.5f;
    float InitialDelay = 6;
    std::vector<float> DelayPerWave = {6, 2, 2, 2};
    int InitialNumberOfEnemiesPerWave = 1;
    std::vector<int> NumberOfEnemiesPerWaveIncrement = {0, 0, 0, 1, 0, 0, 1, 0, 0, 1};
    float InitialEnemyPowerPerWaveMultiplier = 1;
    std::vector<float> EnemyPowerPerWaveIncrement = {0, 0, 0, 0.1f, 0, 0, 0.1f, 0, 0.1f};
};

// A range of deck powers. The power at the start of the event decides which tier's rewards a player gets.
struct TowerModeTier {
    DESCRIBED_RECORD(TowerModeTier)
    int DeckPowerMin = 0, DeckPowerMax = 0;
};

struct TowerModeChapterData {
    DESCRIBED_RECORD(TowerModeChapterData)
    std::string TowerLocalizedName;
    int TicketsToRestore = 0;
    int CoinsAtStart = 0;
    std::vector<TowerModeTier> RewardTiers;
    int FreeRerollsCount = 1;
    bool AutoReroll = true;
    int PlayerStartingHealth = 0;
    int TroopSetEvolutionWaveSample = 25;
    std::vector<FactionStatModifierData> FactionStatsModifiers;
    std::vector<TowerModeFloorData> Floors;
};

struct TowerModeConfig {
    DESCRIBED_RECORD(TowerModeConfig)
    std::vector<TowerModeChapterData> Chapters;  // only the first one is played
};

struct TowerModeDifficultyByLevel {
    DESCRIBED_RECORD(TowerModeDifficultyByLevel)
    double PowerThreshold = 200;
    double EnemyPowerRatio = 3;
    std::vector<double> FloorXMultipliers, FloorXMinPowerMultipliers, FloorXMaxPowerMultipliers;
};

struct TowerModeRemoteConfig : ITicketConfig, ITicketShopConfig {
    DESCRIBED_RECORD(TowerModeRemoteConfig)
    TowerModeRemoteConfig() : ITicketShopConfig{{50, 100, 150}, {10, 30, 60}, 150} {}

    int GetInitialAmountOfTickets() const override { return InitialAmountOfTickets; }
    TimeSpan GetRestoreTimeSpan() const override {
        return TimeSpan::FromHours(FreeTicketIntervalHours) +
               TimeSpan::FromMinutes(FreeTicketIntervalMinutes) +
               TimeSpan::FromSeconds(FreeTicketIntervalSeconds);
    }
    int GetMaxTicketCapping() const override { return MaxTicketCapping; }

    ombrik::TowerModeConfig TowerModeConfig;  // if it has no chapters, the packaged one is used
    int InitialAmountOfTickets = 10, MaxTicketCapping = 60;
    int FreeTicketIntervalHours = 0, FreeTicketIntervalMinutes = 15, FreeTicketIntervalSeconds = 0;
    int CostInTickets = 5;  // of a run
};

struct TowerModeNakamaConfig {
    DESCRIBED_RECORD(TowerModeNakamaConfig)
    TowerModeRemoteConfig Remote;
    TowerModeDifficultyByLevel Difficulty;
};

class ABTowerModeDifficulty : public IABTest {
    DESCRIBED_CLASS(ABTowerModeDifficulty, IABTest)

public:
    bool IsEnabled() const override { return Enabled; }
    void OnRead();
    const ombrik::TowerModeNakamaConfig& TowerModeNakamaConfig() const { return _config; }

    bool Enabled = false;
    std::string TowerModeNakamaConfigJson;

private:
    ombrik::TowerModeNakamaConfig _config;
};

struct ReviveEntry {
    DESCRIBED_RECORD(ReviveEntry)
    int Floor = 0;           // the first floor with these costs
    std::vector<int> Costs;  // by the number of deaths in the run
};
struct TowerModeReviveConfig {
    DESCRIBED_RECORD(TowerModeReviveConfig)
    ombrik::ReviveOption ReviveOption = ombrik::ReviveOption::NO_REVIVE;
    std::vector<ReviveEntry> ReviveEntries;
};

class ABTowerModeRevive : public IRemoteConfig {
    DESCRIBED_CLASS(ABTowerModeRevive, IRemoteConfig)

public:
    void OnRead();
    const TowerModeReviveConfig& ReviveConfig() const { return _reviveConfig; }

    std::string ReviveJson;

private:
    TowerModeReviveConfig _reviveConfig;
};

}  // namespace ombrik
