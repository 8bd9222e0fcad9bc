/*
 * Holds the defaults of five variant tests as public fields, with two small methods that compare a
 * level with a minimum. The switches for new behaviour start as false and the anchor indexes as 0,
 * so a config that nobody fills in changes little.
 */
#pragma once

#include "common/IRemoteConfig.h"

namespace ombrik {

// What variant tests change in the shop between two fights and on the screen during them.

class ABTestingSmartReroll : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingSmartReroll, IRemoteConfig)

public:
    // Looks at the level alone and includes the minimum: with MinLevel 1, level 1 passes and level
    // 0 doesn't. The Enable switches below have to be tested separately.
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

class ABTestingDoubleSpeedConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingDoubleSpeedConfig, IRemoteConfig)

public:
    int speedUpMinLevelToShow = 3;
    bool DefaultSpeedTestEnabled = false;
    float DefaultSpeedMultiplier = 1.5f;
};

class ABTestingNextWavePreview : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingNextWavePreview, IRemoteConfig)

public:
    // Unlike IsUnlocked above, this includes the switch. Once IsEnabled is true, the default
    // minimum lets level 2 pass but not level 1.
    bool CanShow(int level) const { return IsEnabled && level >= MinLevelToShow; }

    bool IsEnabled = false;
    int MinLevelToShow = 2;
};

// Where the icons stand, as indexes of their anchors (see ABIconAnchor).
class ABIconPositioningConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABIconPositioningConfig, IRemoteConfig)

public:
    int HealthCombatAnchorIndex = 0, HealthStoreAnchorIndex = 0;
    int EnemyCountCombatAnchorIndex = 0, EnemyCountStoreAnchorIndex = 0;
    int CurrencyCombatAnchorIndex = 0, CurrencyStoreAnchorIndex = 0;
};

}  // namespace ombrik
