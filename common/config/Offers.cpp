#include "common/config/Offers.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CustomizableOfferConfig, OfferEnabled, OfferCalendar)
DESCRIBE(OfferRemoteConfig, OfferJsonConfig)
DESCRIBE(ProductRemoteConfig, ProductJsonConfig)
DESCRIBE(PurchaseRemoteConfig, PurchaseJsonConfig)
DESCRIBE(BundleRemoteConfig, BundleJsonConfig)
DESCRIBE(ConfirmationPopUpRemoteConfig, (Enabled, "enabled"))

}  // namespace ombrik
