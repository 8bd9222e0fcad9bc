/*
 * Shows the store price of one product and starts its purchase. The result doesn't come back
 * through the transaction's callback but through the handler's OnPurchaseConcluded event, to which
 * the button subscribes on its first frame.
 */
#include "commerce/prices/IAPButtonController.h"

#include "items/prices/IAPPurchaseHandler.h"
#include "platform/data/Describe.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(IAPButtonController, (_costDisplayText, Optional), _transactionLocation, _offerType, OnPressed)

void IAPButtonController::OnFirstFrame() {
    IAPPurchaseHandler::OnPurchaseConcluded().Add(this, &IAPButtonController::PurchaseConcluded);
    if (IAPPurchaseHandler::IsInitialized())
        InitializationCompleted(true);
    else
        IAPPurchaseHandler::OnInitializationCompleted().Add(this,
                                                            &IAPButtonController::InitializationCompleted);
}

void IAPButtonController::OnEnabled() { Transaction().TransactionShown(_transactionLocation); }

// Unsubscribes, so the event sets the price once. The flag is ignored: the text is set whether or
// not the store works.
void IAPButtonController::InitializationCompleted(bool) {
    IAPPurchaseHandler::OnInitializationCompleted().Remove(this,
                                                           &IAPButtonController::InitializationCompleted);
    if (_costDisplayText) _costDisplayText->SetText(Grindle::GetLocalizedProductPrice(IAPProductKey()));
}

// Made on first use, since the product key comes from a subclass. The key, the offer type and
// HasBeenPurchased are taken at that moment.
IAPTransaction& IAPButtonController::Transaction() {
    if (!_transaction)
        _transaction = std::make_shared<IAPTransaction>(IAPProductKey(), _offerType, HasBeenPurchased);
    return *_transaction;
}

void IAPButtonController::OnPressed() {
    if (CanBePurchased()) Transaction().ExecuteTransaction(nullptr, _transactionLocation);
}

void IAPButtonController::PurchaseConcluded(ProductReceivedInfo product, bool succeeded) {
    // The event reports purchases of other products too.
    if (!succeeded || product.ProductId != IAPProductKey()) return;
    PurchaseCompleted();
    OnPurchaseCompleted.Raise();
}

}  // namespace ombrik
