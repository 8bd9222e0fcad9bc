#pragma once

#include <string>
#include <vector>

#include "common/names/ItemId.h"
#include "framework/spare/BaseService.h"
#include "items/spare/Catalogue.h"
#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"

namespace ombrik::Products {

// An item of the game that is sold.
struct ProductDefinition {
    DESCRIBED_RECORD(ProductDefinition)
    std::string Id;
    ItemNames ItemId{};
    OrderedMap<std::string, std::string> Metadata;
};

struct ProductConfig {
    DESCRIBED_RECORD(ProductConfig)
    std::vector<ProductDefinition> Products;
};

class ProductConfigSO : public Asset {
    DESCRIBED_CLASS(ProductConfigSO, Asset)

public:
    Products::ProductConfig ProductConfig;
};

// The products of the remote configuration. It fails to start when two have the same id, or one has none.
class ProductService : public BaseService {
    DESCRIBED_CLASS(ProductService, BaseService)

public:
    // Raises a NotFoundError.
    const ProductDefinition& GetDefinition(const std::string& id) const { return _products.Get(id); }

protected:
    Task<> InitializeInternalAsync() override;

private:
    Catalogue<ProductDefinition> _products;
};

}  // namespace ombrik::Products
