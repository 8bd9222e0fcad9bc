/*
 * Holds the switches, delays and limits of three experiments as plain config data. Each switch
 * starts as false, so a variant has to turn its feature on.
 */
#pragma once

#include "common/IRemoteConfig.h"

namespace ombrik {

// What variants change in "Reroll" and in the offer of all gears.

class ABTestingSmartReroll : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingSmartReroll, IRemoteConfig)

public:
    // Looks at the level alone, so a caller still has to check the switch of the feature. The
    // bound itself counts: with MinLevel 1, level 1 passes and level 0 doesn't.
    bool IsUnlocked(int level) const { return level >= MinLevel; }

    bool EnableAutoRerollOnAllBought = false;
    int AutoRerollMaxPerShopOpen = 1;
    float AutoRerollAnimationDelay = 1.5f;
    float AutoRerollDelay = 1.85f;
    float AutoRerollToastDelay = 2;
    bool EnableRerollHighlight = false;
    int StaleShopWaveThreshold = 3;
    float HighlightDelay = 1;
    float HighlightDurationSeconds = 1.5f;
    bool EnableRerollPunch = false;
    float RerollPunchInterval = 3;
    int MinLevel = 1;
};

class ABTestingRerollVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingRerollVisualsConfig, IRemoteConfig)

public:
    bool RerollButtonABEnabled = false;
};

class ABTestingClaimAllOverhaul : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingClaimAllOverhaul, IRemoteConfig)

public:
    bool Enable = false;
    float PityIncrement = 5;
};

}  // namespace ombrik
