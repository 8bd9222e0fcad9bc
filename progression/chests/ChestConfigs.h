/*
 * Holds the tuning values of the daily chests and of the boss gems that enemies drop, each with a
 * default.
 */
#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

class DailyChestConfig : public IRemoteConfig {
    DESCRIBED_CLASS(DailyChestConfig, IRemoteConfig)

public:
    void OnRead();
    // Follows the length of ChestsUpgradeRate, so it is 4 with the defaults.
    int UgradeAmount() const { return static_cast<int>(ChestsUpgradeRate.size()); }

    bool Enable = false;
    int UnlockChapter = 2;
    int UnlockLevel = 2;
    int SlotsDefault = 4;
    int SlotsMax = 4;
    int SlotsRefreshTimerHours = 24;
    std::vector<float> ChestsDropRateByRarity = {0.7f, 0.3f, 0, 0, 0};
    std::vector<float> ChestsUpgradeRate = {0.7f, 0.5f, 0.3f, 0.3f};
    std::vector<float> DroprateMinibossgem = {0.7f, 0.3f, 0, 0};
    bool RewardGemRvDouble = false, RewardChestRvDouble = false;
    std::string ChestDropCSV;
    // Must ascend and be no longer than ChestCheckpointRewards, or OnRead reports it.
    std::vector<int> ChestCheckpointWaves = {4, 8, 12};
    std::vector<float> ChestCheckpointRewards = {25, 50, 100};
};

class ChipDropConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ChipDropConfig, IRemoteConfig)

public:
    bool Enable = true;
    // A kill has a chance of one in this number, less the kills since the last gem.
    int ChipDropBaseRate = 250;
    int ChipDropActivationLevel = 7;
    int ChipDropActivationWave = 1;
    int ChipDropLimitPerLevel = 3;
};

}  // namespace ombrik
