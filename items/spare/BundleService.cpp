/*
 * Reads bundles of products from the JSON text of the remote configuration and hands them out by
 * id. At the start BundleService passes the text to its Catalogue, which parses it as a
 * BundleConfig and copies each BundleDefinition into a map; GetDefinition then only looks up
 * there.
 */
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "framework/spare/BaseService.h"
#include "items/spare/Catalogue.h"
#include "platform/content/Asset.h"
#include "platform/data/Describe.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Products that are sold together.
struct BundleItem {
    DESCRIBED_RECORD(BundleItem)
    std::string ProductId;
    int Amount = 0;
};
DESCRIBE(BundleItem, ProductId, Amount)

struct BundleDefinition {
    DESCRIBED_RECORD(BundleDefinition)
    std::string BundleId;
    std::vector<BundleItem> Items;
    OrderedMap<std::string, std::string> Metadata;
};
DESCRIBE(BundleDefinition, BundleId, Items, Metadata)

struct BundleConfig {
    DESCRIBED_RECORD(BundleConfig)
    std::vector<BundleDefinition> Bundles;
};
DESCRIBE(BundleConfig, Bundles)

class BundleConfigSO : public Asset {
    DESCRIBED_CLASS(BundleConfigSO, Asset)

public:
    // The type needs its namespace, because the member has the same name.
    ombrik::BundleConfig BundleConfig;
};
DESCRIBE(BundleConfigSO, BundleConfig)

class BundleRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BundleRemoteConfig, IRemoteConfig)

public:
    std::string BundleJsonConfig;
};
DESCRIBE(BundleRemoteConfig, BundleJsonConfig)

// The bundles of the remote configuration. It fails to start when two have the same id, or one has none.
class BundleService : public BaseService {
    DESCRIBED_CLASS(BundleService, BaseService)

public:
    // Raises a NotFoundError.
    const BundleDefinition& GetDefinition(const std::string& bundleId) const {
        // The reference points into the catalogue, so it must not outlive the service.
        return _bundles.Get(bundleId);
    }

protected:
    Task<> InitializeInternalAsync() override {
        // The first member pointer also tells Read which type to parse. An empty text is no error
        // here: the service starts, and GetDefinition then raises for each id.
        _bundles.Read(GetRemoteConfiguration<BundleRemoteConfig>()->BundleJsonConfig,
                      &ombrik::BundleConfig::Bundles, &BundleDefinition::BundleId);
        co_return;
    }

private:
    Catalogue<BundleDefinition> _bundles;
};
DESCRIBE(BundleService)

}  // namespace ombrik
