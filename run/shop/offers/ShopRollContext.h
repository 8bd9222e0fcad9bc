#pragma once

namespace ombrik {

class AVideoGearOffer;

// The circumstances in which the shop draws its offers.
struct ShopRollContext {
    int Level = 0;           // the index of the fight, plus what rerolls have added
    int AnalyticsLevel = 0;  // of the campaign
    int Wave = 0;            // the index of the fight
    int Tier = 0;            // the highest tier of core gears that can be offered
    bool IsPremiumShop = false;
    int Coins = 0;
    float LivesLost = 0;  // in the last fight
    float HealthRatio = 1;
    int FreeGridSpace = 0;
    double MaxGearPower = 0;

    bool HasEnoughSpaceOnGrid(int amount) const { return FreeGridSpace >= amount; }
    // In percent. It is higher for players who lose a lot of health.
    float GetHealthPressureChance(const AVideoGearOffer& offer) const;
};

}  // namespace ombrik
