#pragma once

#include <string>

#include "platform/core/Event.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// The game's listener of the store. Others subscribe to its static events and compare the product with their
// own. Whoever grants a product notes that in the wallet's record (CurrencySave::NotePurchase) in the same
// call, and nobody else does. A purchase that nobody has noted is granted from the TransactionSO of its product.
class IAPPurchaseHandler : public Object, public IPurchaseListener, public IStoreListener {
    DESCRIBED_CLASS(IAPPurchaseHandler, Object)

public:
    static Event<bool>& OnInitializationCompleted();  // true for a store that works
    static Event<IAPStatus>& OnIAPStatusUpdate();
    // Once for every outcome; true for a success.
    static Event<ProductReceivedInfo, bool>& OnPurchaseConcluded();
    static Event<ProductReceivedInfo>& OnPurchaseError();   // raised before OnPurchaseConcluded
    static Event<ProductReceivedInfo>& PurchaseDeferred();  // somebody else, such as a parent, has to agree
    static Event<>& RestorePurchasesFinished();
    // The store has finished its initialisation, successfully or not.
    static bool IsInitialized();
    // Call this when you have given what a TransactionSO sells: if the store has just reported its product, that purchase is
    // noted. Others know their purchase from the event.
    static void NoteGoodsGiven(const std::string& productId);

    // True once the purchase has been saved to the disk; until then the store keeps it. The store also keeps
    // a purchase that nobody grants, since that can be done later: see Grindle::DeliverUnfinished.
    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo& product) override;
    void OnInitializationStateChanged(const IdentifiedIAPStatus& status) override;
};

}  // namespace ombrik
