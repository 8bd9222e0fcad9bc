/*
 * Adds up how likely an offer is from the player's recent losses.
 */
#include "run/shop/offers/ShopRollContext.h"

#include "run/shop/VideoGearOffers.h"

namespace ombrik {

float ShopRollContext::GetHealthPressureChance(const AVideoGearOffer& offer) const {
    // With 2 lives lost at factor 3, baseline 10, HealthRatio 0.5 and lowHPFactor 20 this gives 6
    // + 10 + 10 = 26. The sum isn't clamped.
    return LivesLost * offer.troopsGotPastFactor + offer.baselinePercentChance +
           (1 - HealthRatio) * offer.lowHPFactor;
}

}  // namespace ombrik
