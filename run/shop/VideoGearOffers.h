/*
 * Holds the tunable values of the two video offers along with a little state of the run. The base
 * class keeps the wave of the last showing and checks it in CanShow; the derived classes publish
 * that check under their own names and record a showing through their update methods. Whoever
 * shows an offer must call the update, or the minimum distance between offers has no effect. Reset
 * clears this state and leaves the tunable values alone.
 */
#pragma once

#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// Gears that the shop between two fights offers for a video. Both records also remember, for the run, when
// such an offer was shown last.

class AVideoGearOffer : public IRemoteConfig {
    DESCRIBED_CLASS(AVideoGearOffer, IRemoteConfig)

public:
    float lowHPFactor = 60;
    float troopsGotPastFactor = 5;
    float baselinePercentChance = 10;
    int minTurnToShow = 3;
    int minLevelToShow = 3;
    int minFightsBetweenShowing = 3;

    int LastFightShown() const { return _lastFightShown; }

protected:
    AVideoGearOffer() = default;
    bool CanShow(int level, int currentWave) const;

    // Zero until the first showing, so minFightsBetweenShowing also delays the first offer of a
    // run.
    int _lastFightShown = 0;
};

class ABTestingGetAllGearsRVConfig : public AVideoGearOffer {
    DESCRIBED_CLASS(ABTestingGetAllGearsRVConfig, AVideoGearOffer)

public:
    // These three are fractions from 0 to 1, as CuratePool compares them with a draw in that
    // range: 0.8 means about 80 times in 100.
    float ProductionToNonProductionGearPercentage = 0.8f;
    float CoreToDeckGearPercentage = 0.5f;
    float NormalToMultiplierGearPercentage = 0.8f;

    bool CanHaveClaimAllGears(int level, int currentWave) const { return CanShow(level, currentWave); }
    void UpdateLastClaimAll(int currentWave) { _lastFightShown = currentWave; }
    void AddPity(float increment) { _pity += increment; }
    float GetAccumulatedPity() const { return _pity; }
    void ResetPity() { _pity = 0; }
    void Reset();

private:
    // In percentage points, added to the chance that is drawn against 0 to 100.
    float _pity = 0;
};

class ABTestingGetAllGearsTowerModeRVConfig : public ABTestingGetAllGearsRVConfig {
    DESCRIBED_CLASS(ABTestingGetAllGearsTowerModeRVConfig, ABTestingGetAllGearsRVConfig)
};

class ABTestingGetBestGearRVConfig : public AVideoGearOffer {
    DESCRIBED_CLASS(ABTestingGetBestGearRVConfig, AVideoGearOffer)

public:
    bool EnableNewSystem = false;
    std::vector<float> RatesByGearRarity = {0, 0, 0.5f, 0.3f, 0.2f};
    float CoreGearRate = 0.5f;
    float GearRate = 0.5f;
    std::vector<float> PreMergeRVChanceByWave = {0,     0,    0,    0.1f,  0.1f,  0.15f,
                                                 0.15f, 0.2f, 0.2f, 0.25f, 0.25f, 0.3f};

    bool CanSpawnPremiumGearOnWave(int level, int currentWave) const { return CanShow(level, currentWave); }
    void UpdateLastShownPremiumGear(int currentWave) { _lastFightShown = currentWave; }
    void Reset() { _lastFightShown = 0; }
    float GetPreMergeRVChance(int waveIndex) const;
};

class ABTestingGetBestGearTowerModeRVConfig : public ABTestingGetBestGearRVConfig {
    DESCRIBED_CLASS(ABTestingGetBestGearTowerModeRVConfig, ABTestingGetBestGearRVConfig)
};

}  // namespace ombrik
