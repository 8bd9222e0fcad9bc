/*
 * Registers the fields of the video offers and implements their shared timing rule.
 */
#include "run/shop/VideoGearOffers.h"

#include "common/config/Tables.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(AVideoGearOffer, lowHPFactor, troopsGotPastFactor, baselinePercentChance, minTurnToShow,
         minLevelToShow, minFightsBetweenShowing)
DESCRIBE(ABTestingGetAllGearsRVConfig, ProductionToNonProductionGearPercentage, CoreToDeckGearPercentage,
         NormalToMultiplierGearPercentage)
DESCRIBE(ABTestingGetAllGearsTowerModeRVConfig)
DESCRIBE(ABTestingGetBestGearRVConfig, EnableNewSystem, RatesByGearRarity, CoreGearRate, GearRate,
         PreMergeRVChanceByWave)
DESCRIBE(ABTestingGetBestGearTowerModeRVConfig)

bool AVideoGearOffer::CanShow(int level, int currentWave) const {
    // With the default values, an offer is possible from wave 3 and level 3 on. Once shown at wave
    // 5, it can return at wave 8, since 5 + 3 = 8.
    return currentWave >= minTurnToShow && level >= minLevelToShow &&
           currentWave >= _lastFightShown + minFightsBetweenShowing;
}

void ABTestingGetAllGearsRVConfig::Reset() {
    // Both must go together at the start of a run: an old wave number would block offers, and old
    // pity would raise their chance.
    _lastFightShown = 0;
    _pity = 0;
}

float ABTestingGetBestGearRVConfig::GetPreMergeRVChance(int waveIndex) const {
    return EntryAt(PreMergeRVChanceByWave, waveIndex);
}

}  // namespace ombrik
