#pragma once

#include "liveops/payments/TeskerLivePurchaseManager.h"

namespace ombrik {

// Beside the game's own store listener, which has no goods for this product: all others are none of the package's business.
class PackageStore : public Tesker::TeskerLivePurchaseManager {
public:
    static constexpr const char* Product = "com.ombrik.pack.snowbunny";

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override {
        return product.ProductId != Product || TeskerLivePurchaseManager::OnPurchaseComplete(product);
    }
};

}  // namespace ombrik
