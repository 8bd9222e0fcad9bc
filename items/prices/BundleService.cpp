/*
 * Reads the bundles from a JSON text in the remote configuration into a lookup by id, from which
 * definitions are then handed out. Initialisation has to run first, since until then the lookup
 * has nothing to find.
 */
#include "items/prices/BundleService.h"

#include "common/config/Offers.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BundleItem, ProductId, Amount)
DESCRIBE(BundleDefinition, BundleId, Items, Metadata)
DESCRIBE(BundleConfig, Bundles)
DESCRIBE(BundleConfigSO, BundleConfig)
DESCRIBE(BundleService)

Task<> BundleService::InitializeInternalAsync() {
    const std::string& text = GetRemoteConfiguration<BundleRemoteConfig>()->BundleJsonConfig;
    // An empty text counts as a configuration without bundles and isn't parsed.
    const auto config = text.empty() ? ombrik::BundleConfig() : ReadJson<ombrik::BundleConfig>(text);
    for (const BundleDefinition& bundle : config.Bundles) {
        // try_emplace doesn't overwrite: for a second bundle with the same id it reports false,
        // which ends the initialisation with an error.
        if (bundle.BundleId.empty() || !_bundleLookup.try_emplace(bundle.BundleId, bundle).second)
            throw InvalidArgumentError("Each bundle needs an id of its own, not \"" + bundle.BundleId +
                                       "\".");
    }
    co_return;
}

// The result refers to the entry in the lookup, so it mustn't outlive this service. An unknown id
// throws.
const BundleDefinition& BundleService::GetDefinition(const std::string& bundleId) const {
    const auto found = _bundleLookup.find(bundleId);
    if (found == _bundleLookup.end()) throw NotFoundError("There is no bundle " + bundleId + ".");
    return found->second;
}

}  // namespace ombrik
