/*
 * Holds the numbers for boss tickets, revives and tower healing as plain fields with defaults.
 * Only the healing record has logic, a check that joins its switch with a level limit.
 */
#pragma once

#include <string>

#include "common/IRemoteConfig.h"

namespace ombrik {

// The boss mode's tickets, and what saves a run that is about to be lost.

class BossLevelConfigurationData : public IRemoteConfig {
    DESCRIBED_CLASS(BossLevelConfigurationData, IRemoteConfig)

public:
    std::string BossesJson;
    int MaxTicketCapping = 35;
    // Three parts of one interval; the defaults make 15 minutes.
    int FreeTicketIntervalHours = 0, FreeTicketIntervalMinutes = 15, FreeTicketIntervalSeconds = 0;
    int InitialAmountOfTickets = 35;
    int MaxHardModeLevel = 4;
};

class ReviveImprovementsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ReviveImprovementsConfig, IRemoteConfig)

public:
    bool AlwaysShowRevive = false;
    bool IgnoreChapterLevelGate = false;
    bool IgnoreIAPShopDisplayGate = false;
    bool ShowShopWhenNotEnoughGems = false;
    int SmallPackMinGems = 100;
    int LargePackMinGems = 1000;
};

class SiegeTowerHealConfig : public IRemoteConfig {
    DESCRIBED_CLASS(SiegeTowerHealConfig, IRemoteConfig)

public:
    // MinLevel itself counts: with the default of 2, level 1 is refused and level 2 accepted,
    // provided that Enabled is set.
    bool IsEnabled(int level) const { return Enabled && level >= MinLevel; }

    bool Enabled = false;
    float HealthThresholdPercent = 50;
    int MaxRvHeals = 1;
    int MaxDiamondHeals = 3;
    int BaseDiamondCost = 15;
    int DiamondCostIncrement = 10;
    // The defaults reach this after one increment, as 15 + 10 = 25.
    int DiamondCostCap = 25;
    float InvulnerabilityDurationSeconds = 6;
    int MinLevel = 2;
};

}  // namespace ombrik
