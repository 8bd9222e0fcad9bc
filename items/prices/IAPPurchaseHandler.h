#pragma once

#include <string>

#include "platform/core/Event.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// The game's listener of the store. Others subscribe to its class-wide events and compare the product with
// their own. Whoever grants it notes that in the wallet's record (CurrencySave::NotePurchase), in the
// same call. What nobody notes is granted from the TransactionSO of its product.
class IAPPurchaseHandler : public Object, public IPurchaseListener, public IStoreListener {
    DESCRIBED_CLASS(IAPPurchaseHandler, Object)

public:
    static Event<bool>& OnInitializationCompleted();  // true for a store that works
    static Event<IAPStatus>& OnIAPStatusUpdate();
    // Once for every outcome; true for a success.
    static Event<ProductReceivedInfo, bool>& OnPurchaseConcluded();
    static Event<ProductReceivedInfo>& OnPurchaseError();   // before that
    static Event<ProductReceivedInfo>& PurchaseDeferred();  // somebody else has to agree, which may take days
    static Event<>& RestorePurchasesFinished();
    // The store has come to an end of its initialisation, whether it works or not.
    static bool IsInitialized();

    // True once the disk has what was bought; until then the store keeps the purchase. So it does with what nobody gives:
    // the goods may come later, see Grindle::DeliverUnfinished.
    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo& product) override;
    void OnInitializationStateChanged(const IdentifiedIAPStatus& status) override;
};

}  // namespace ombrik
