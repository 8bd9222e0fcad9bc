#include "items/spare/BundleService.h"

#include <string>

#include "common/IRemoteConfig.h"
#include "platform/data/Describe.h"

namespace ombrik {

class BundleRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BundleRemoteConfig, IRemoteConfig)

public:
    std::string BundleJsonConfig;
};
DESCRIBE(BundleRemoteConfig, BundleJsonConfig)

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
