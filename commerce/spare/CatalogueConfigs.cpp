/*
 * Registers each catalogue's text under the member name that is its remote key.
 */
#include "commerce/spare/CatalogueConfigs.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(OfferRemoteConfig, OfferJsonConfig)
DESCRIBE(ProductRemoteConfig, ProductJsonConfig)
DESCRIBE(PurchaseRemoteConfig, PurchaseJsonConfig)

}  // namespace ombrik
