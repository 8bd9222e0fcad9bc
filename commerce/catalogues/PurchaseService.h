#pragma once

#include <string>
#include <vector>

#include "framework/IService.h"
#include "platform/content/Assets.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"

namespace ombrik::Purchases {

DESCRIBED_ENUM(PurchaseType, UNDEFINED, CONSUMABLE, NON_CONSUMABLE)

// A product of the store, and the bundles that it pays for.
struct PurchaseDefinition {
    DESCRIBED_RECORD(PurchaseDefinition)
    std::string Id;
    std::string IapProductId;
    PurchaseType Type{};
    std::vector<std::string> BundlesId;
    OrderedMap<std::string, std::string> Metadata;
    std::string EditorPrice;
};

struct PurchaseConfig {
    DESCRIBED_RECORD(PurchaseConfig)
    std::vector<PurchaseDefinition> Purchases;
};

class PurchaseConfigSO : public Asset {
    DESCRIBED_CLASS(PurchaseConfigSO, Asset)

public:
    Purchases::PurchaseConfig PurchaseConfig;
};

// The game's own data about the store's products. It has none yet: prices and goods stand in `assets/shop`.
class PurchaseService : public Service {
    DESCRIBED_CLASS(PurchaseService, Service)

public:
    explicit PurchaseService(Ref<PurchaseConfigSO> config = Assets::Create<PurchaseConfigSO>())
        : _purchaseConfigSo(std::move(config)) {}

    // The first one with that store product; an empty one, with a line in the log, when there is none.
    PurchaseDefinition GetLocalDefinition(const std::string& iapProductId) const;
    // By its own id. Raises a NotFoundError.
    const PurchaseDefinition& GetDefinition(const std::string& id) const;

private:
    Ref<PurchaseConfigSO> _purchaseConfigSo;
};

}  // namespace ombrik::Purchases
