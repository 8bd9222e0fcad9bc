/*
 * Describes the shop's records and checks the days in the offer calendar after a read; unknown
 * days are logged but stay in the list.
 */
#include "common/config/Offers.h"

#include "common/config/Nonsense.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CustomizableOfferConfig, OfferEnabled, OfferCalendar)
DESCRIBE(OfferRemoteConfig, OfferJsonConfig)
DESCRIBE(ProductRemoteConfig, ProductJsonConfig)
DESCRIBE(PurchaseRemoteConfig, PurchaseJsonConfig)
DESCRIBE(BundleRemoteConfig, BundleJsonConfig)
DESCRIBE(ConfirmationPopUpRemoteConfig, (Enabled, "enabled"))

void CustomizableOfferConfig::OnRead() { CheckDays(*this, "OfferCalendar", OfferCalendar); }

}  // namespace ombrik
