#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/config/IABTest.h"

namespace ombrik {

// Settings of the board, the shop between two fights and the deck.

class SpeedBoostConfig : public IRemoteConfig {
    DESCRIBED_CLASS(SpeedBoostConfig, IRemoteConfig)

public:
    float SpeedMultiplier = 2;  // of a fight, for players who bought it
    int ForeshadowLevelIndex = 3;
};

class GearInputsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(GearInputsConfig, IRemoteConfig)

public:
    float HoldDurationBeforeShowingInfoPopup = 0;  // seconds
    bool ShowInfoPopupWhileDragged = true;
    float StartDragDistance = 15;  // pixels
};

class PerkDataConfig : public IRemoteConfig {
    DESCRIBED_CLASS(PerkDataConfig, IRemoteConfig)

public:
    bool ShouldOverride = false;
    std::string Values;  // a balancing table
};

class GearPerkConfig : public IABTest {
    DESCRIBED_CLASS(GearPerkConfig, IABTest)

public:
    bool IsEnabled() const override { return Enable; }

    bool Enable = false;
    std::vector<int> SlotAmountByRarity = {0, 0, 1, 2, 3};
};

class ABLeaderboard : public IABTest {
    DESCRIBED_CLASS(ABLeaderboard, IABTest)

public:
    bool IsEnabled() const override { return Activate; }

    bool Activate = false;
};

class ABTestingInGameShopRevamp : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingInGameShopRevamp, IRemoteConfig)

public:
    bool EnablePremiumPreMerge = false;
    bool RestrictCoreGearsToProduction = false;
    bool EnableIncrementalRerollPrice = false;
    bool EnableNewLoadoutLogic = false;
    int InitialRerollPrice = 1;
    int RerollIncrement = 1;
    int ProductionOnePoolAmount = 1;
    int ProductionTwoPoolAmount = 1;
    bool ProductionGearsDuplicatesAllowed = false;
};

// Lets players pay diamonds instead of watching videos.
class ABTesting_DiamondSinksAlternative : public IRemoteConfig {
    DESCRIBED_CLASS(ABTesting_DiamondSinksAlternative, IRemoteConfig)

public:
    // The price after that many deaths; empty when there is none.
    std::optional<int> TryGetRevivePrice(int deathCount) const;

    bool Enable = false;
    int PurchaseShopPrice = 10;
    int ClaimAllPrice = 25;
    std::vector<int> RevivePrices = {25, 50, 75};
};

class SlotsUnlockConfig : public IRemoteConfig {
    DESCRIBED_CLASS(SlotsUnlockConfig, IRemoteConfig)

public:
    int GetNumberOfSlotsForLevel(int level) const;
    int GetNumberOfSlotsForCurrentLevel() const;
    bool UnlocksSlotAtLevel(int level) const;

    // Rising; a level for each slot of the deck.
    std::vector<int> SlotsUnlockLevels = std::vector<int>(8, -1);
};

class LowDeckPopupConfig : public IRemoteConfig {
    DESCRIBED_CLASS(LowDeckPopupConfig, IRemoteConfig)

public:
    // Percentages of the power that the level asks for.
    int DeckPowerThreshold = 90;
    int DeckPowerForceShowThreshold = 70;  // used instead once the hint has been shown
};

class SurveyPopUpRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(SurveyPopUpRemoteConfig, IRemoteConfig)

public:
    bool Enabled = false;
    int Chapter = 0, Mission = 0;  // from 1
    float DurationMs = 0;
    int Diamonds = 0;
    std::string SurveyUrl;
};

}  // namespace ombrik
