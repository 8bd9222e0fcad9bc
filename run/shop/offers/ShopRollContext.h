#pragma once

namespace ombrik {

class AVideoGearOffer;

// The moment for which the shop rolls its offers.
struct ShopRollContext {
    int Level = 0;           // the fight, with what rerolls have added to it
    int AnalyticsLevel = 0;  // of the campaign
    int Wave = 0;            // the fight
    int Tier = 0;            // of the best core gears that may come
    bool IsPremiumShop = false;
    int Coins = 0;
    float LivesLost = 0;  // in the last fight
    float HealthRatio = 1;
    int FreeGridSpace = 0;
    double MaxGearPower = 0;

    bool HasEnoughSpaceOnGrid(int amount) const { return FreeGridSpace >= amount; }
    // In percent: whoever does badly is helped more often.
    float GetHealthPressureChance(const AVideoGearOffer& offer) const;
};

}  // namespace ombrik
