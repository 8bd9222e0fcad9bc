#pragma once

#include "platform/core/Object.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik::Tesker {

// Passes the store's answers to the package's purchases. Only for programs without the game's own store
// listener, since both would answer for the same purchase.
class TeskerLivePurchaseManager : public Object, public IPurchaseListener {
    DESCRIBED_CLASS(TeskerLivePurchaseManager, Object)

public:
    TeskerLivePurchaseManager();  // registers itself with the publisher SDK

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo&) override {}
};

}  // namespace ombrik::Tesker
