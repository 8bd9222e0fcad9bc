#pragma once

#include <string>
#include <vector>

#include "framework/spare/BaseService.h"
#include "items/spare/Catalogue.h"
#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"

namespace ombrik::Offers {

struct OfferPurchase {
    DESCRIBED_RECORD(OfferPurchase)
    std::string PurchaseId;
    int PurchaseStockAmount = 0;
};

// Purchases that are offered together. `PurchaseStockAmount` says how often each can be bought.
struct OfferDefinition {
    DESCRIBED_RECORD(OfferDefinition)
    std::string Id;
    bool IsEnabled = false;
    std::vector<OfferPurchase> OfferPurchases;
    OrderedMap<std::string, std::string> Metadata;
};

struct OfferConfig {
    DESCRIBED_RECORD(OfferConfig)
    std::vector<OfferDefinition> Offers;
};

class OfferConfigSO : public Asset {
    DESCRIBED_CLASS(OfferConfigSO, Asset)

public:
    Offers::OfferConfig OfferConfig;
};

// The offers of the remote configuration. It fails to start when two have the same id, or one has none.
class OfferService : public BaseService {
    DESCRIBED_CLASS(OfferService, BaseService)

public:
    // Raises a NotFoundError.
    const OfferDefinition& GetDefinition(const std::string& id) const { return _offers.Get(id); }

protected:
    Task<> InitializeInternalAsync() override;

private:
    Catalogue<OfferDefinition> _offers;
};

}  // namespace ombrik::Offers
