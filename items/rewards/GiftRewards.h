/*
 * Holds the amounts of presents that come on top of the normal level rewards. Those of the daily
 * chests depend on the level and are filled in by the constructors; those of elite enemies and
 * freebies are single numbers with their defaults given here. RewardProvider reads the single
 * numbers directly.
 */
#pragma once

#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// Remote records of the amounts in daily chests, of elite enemies and of free gifts.

class BlueCoinsDailyChestRewards : public IRemoteConfig {
    DESCRIBED_CLASS(BlueCoinsDailyChestRewards, IRemoteConfig)
public:
    BlueCoinsDailyChestRewards();
    int GetAmount(int level) const;
    // Indexed by level. By default it has as many entries as the table for winning that it is
    // derived from.
    std::vector<int> Values;
};
class GreenCoinsDailyChestRewards : public IRemoteConfig {
    DESCRIBED_CLASS(GreenCoinsDailyChestRewards, IRemoteConfig)
public:
    GreenCoinsDailyChestRewards();
    int GetAmount(int level) const;
    std::vector<int> Values;
};

class GemsEliteEnnemiesRewards : public IRemoteConfig {
    DESCRIBED_CLASS(GemsEliteEnnemiesRewards, IRemoteConfig)
public:
    int Value = 2;
};
class MysteryTokenEliteEnnemiesRewards : public IRemoteConfig {
    DESCRIBED_CLASS(MysteryTokenEliteEnnemiesRewards, IRemoteConfig)
public:
    // At 0, GetEliteRewards leaves the token out of its list altogether.
    int Value = 0;
};

class GemsFreebies : public IRemoteConfig {
    DESCRIBED_CLASS(GemsFreebies, IRemoteConfig)
public:
    int Value = 3;
};
class BlueCoinsFreebies : public IRemoteConfig {
    DESCRIBED_CLASS(BlueCoinsFreebies, IRemoteConfig)
public:
    int Value = 3;
};
class GreenCoinsFreebies : public IRemoteConfig {
    DESCRIBED_CLASS(GreenCoinsFreebies, IRemoteConfig)
public:
    int Value = 3;
};

}  // namespace ombrik
