/*
 * Reads the products' JSON text from the remote configuration into a catalogue keyed by each
 * product's own id, not its ItemId. Look-ups have to come after initialization.
 */
#include "commerce/spare/ProductService.h"

#include "commerce/spare/CatalogueConfigs.h"
#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik::Products {

DESCRIBE(ProductDefinition, Id, ItemId, Metadata)
DESCRIBE(ProductConfig, Products)
DESCRIBE(ProductConfigSO, ProductConfig)
DESCRIBE(ProductService)

Task<> ProductService::InitializeInternalAsync() {
    _products.Read(GetRemoteConfiguration<ProductRemoteConfig>()->ProductJsonConfig, &ProductConfig::Products,
                   &ProductDefinition::Id);
    co_return;
}

}  // namespace ombrik::Products
