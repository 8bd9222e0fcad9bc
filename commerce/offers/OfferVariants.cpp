/*
 * Registers the fields of the remote offer settings by name, and passes each calendar to CheckDays
 * from OnRead. GetConfig asks the remote configuration at every call, so no copy is kept here.
 */
#include "commerce/offers/OfferVariants.h"

#include "common/config/Nonsense.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABOfferPacks, RevampStarterPackEnabled, StarterRevampHourDuration, PyramidRankEnabled,
         PyramidRankHourDuration, PyramidRankHourCooldown, PyramidSummonEnabled, PyramidSummonHourDuration,
         PyramidSummonHourCooldown, PyramidRankCalendar, PyramidSummonCalendar, OfferOverridesJson)
DESCRIBE(CustomizableOfferConfig, OfferEnabled, OfferCalendar)
DESCRIBE(ABTestingStarterPackPricing, DefaultPricing, MediumPricing, HighPricing)
DESCRIBE(ABTestingOfferRewards, Value)

Ref<ABOfferPacks> ABOfferPacks::GetConfig() { return GetRemoteConfiguration<ABOfferPacks>(); }

void ABOfferPacks::OnRead() {
    // Both calendars belong to the same object, so the name is what tells CheckDays which one it
    // has.
    CheckDays(*this, "PyramidRankCalendar", PyramidRankCalendar);
    CheckDays(*this, "PyramidSummonCalendar", PyramidSummonCalendar);
}

void CustomizableOfferConfig::OnRead() { CheckDays(*this, "OfferCalendar", OfferCalendar); }

}  // namespace ombrik
