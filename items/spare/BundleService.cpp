#include "items/spare/BundleService.h"

#include "common/config/Offers.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BundleItem, ProductId, Amount)
DESCRIBE(BundleDefinition, BundleId, Items, Metadata)
DESCRIBE(BundleConfig, Bundles)
DESCRIBE(BundleConfigSO, BundleConfig)
DESCRIBE(BundleService)

Task<> BundleService::InitializeInternalAsync() {
    _bundles.Read(GetRemoteConfiguration<BundleRemoteConfig>()->BundleJsonConfig,
                  &ombrik::BundleConfig::Bundles, &BundleDefinition::BundleId);
    co_return;
}

}  // namespace ombrik
