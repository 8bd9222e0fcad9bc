/*
 * Lists the fields of the run settings for the description system and answers questions about
 * revive prices and deck slots. The slot functions read the same list of levels, one by counting
 * and one by exact match.
 */
#include "items/config/RunSettings.h"

#include <algorithm>

#include "common/config/Tables.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SpeedBoostConfig, SpeedMultiplier, ForeshadowLevelIndex)
DESCRIBE(GearInputsConfig, HoldDurationBeforeShowingInfoPopup, ShowInfoPopupWhileDragged, StartDragDistance)
DESCRIBE(PerkDataConfig, ShouldOverride, Values)
DESCRIBE(GearPerkConfig, Enable, SlotAmountByRarity)
DESCRIBE(ABLeaderboard, Activate)
DESCRIBE(ABTestingInGameShopRevamp, EnablePremiumPreMerge, RestrictCoreGearsToProduction,
         EnableIncrementalRerollPrice, EnableNewLoadoutLogic, InitialRerollPrice, RerollIncrement,
         ProductionOnePoolAmount, ProductionTwoPoolAmount, ProductionGearsDuplicatesAllowed)
DESCRIBE(ABTesting_DiamondSinksAlternative, Enable, PurchaseShopPrice, ClaimAllPrice, RevivePrices)
DESCRIBE(SlotsUnlockConfig, SlotsUnlockLevels)
DESCRIBE(LowDeckPopupConfig, DeckPowerThreshold, DeckPowerForceShowThreshold)
DESCRIBE(SurveyPopUpRemoteConfig, Enabled, Chapter, Mission, DurationMs, Diamonds, SurveyUrl)

std::optional<int> ABTesting_DiamondSinksAlternative::TryGetRevivePrice(int deathCount) const {
    return RevivePriceOf(RevivePrices, deathCount);
}

int SlotsUnlockConfig::GetNumberOfSlotsForLevel(int level) const {
    // Counts the entries before the first one above the level, which is right only while the list
    // rises. With {1, 3, 5}, level 3 stops at the 5 and gives 2. If no entry is higher the whole
    // list counts, so the default of eight times -1 opens 8 slots at level 0.
    return static_cast<int>(
        std::ranges::find_if(SlotsUnlockLevels, [&](int opens) { return opens > level; }) -
        SlotsUnlockLevels.begin());
}

int SlotsUnlockConfig::GetNumberOfSlotsForCurrentLevel() const {
    return GetNumberOfSlotsForLevel(PlayerLevel());
}

// True only at the very level of an entry: with {1, 3, 5} it holds for 3 but not for 4.
bool SlotsUnlockConfig::UnlocksSlotAtLevel(int level) const {
    return std::ranges::find(SlotsUnlockLevels, level) != SlotsUnlockLevels.end();
}

}  // namespace ombrik
