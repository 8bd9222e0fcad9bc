/*
 * Parses the offers' JSON text from the remote configuration into a catalogue keyed by id.
 * GetDefinition searches that catalogue, so it is of use only after initialization.
 */
#include "commerce/spare/OfferService.h"

#include "commerce/spare/CatalogueConfigs.h"
#include "platform/data/Describe.h"

namespace ombrik::Offers {

DESCRIBE(OfferPurchase, PurchaseId, PurchaseStockAmount)
DESCRIBE(OfferDefinition, Id, IsEnabled, OfferPurchases, Metadata)
DESCRIBE(OfferConfig, Offers)
DESCRIBE(OfferConfigSO, OfferConfig)
DESCRIBE(OfferService)

Task<> OfferService::InitializeInternalAsync() {
    _offers.Read(GetRemoteConfiguration<OfferRemoteConfig>()->OfferJsonConfig, &OfferConfig::Offers,
                 &OfferDefinition::Id);
    // Nothing is awaited above; this makes the function a coroutine.
    co_return;
}

}  // namespace ombrik::Offers
