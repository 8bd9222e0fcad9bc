#pragma once

#include "liveops/payments/TeskerLivePurchaseManager.h"

namespace ombrik {

// Delivers a product to the package for live offers. The game has its own listener, which handles all other products.
class PackageStore : public Tesker::TeskerLivePurchaseManager {
public:
    static constexpr const char* Product = "com.ombrik.pack.snowbunny";

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override {
        return product.ProductId != Product || TeskerLivePurchaseManager::OnPurchaseComplete(product);
    }
};

}  // namespace ombrik
