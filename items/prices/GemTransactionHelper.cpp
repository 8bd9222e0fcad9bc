/*
 * Takes a cost in gems and returns whether it was paid, announcing success by an event and failure
 * by a callback and, if allowed, the popup for buying gems.
 */
#include "items/prices/GemTransactionHelper.h"

#include "commerce/BuyGemsCanvasController.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GemTransactionHelper, gemCurrency, transactionLocation, defaultGemCost, _allowDefaultGemsPopup,
         PressBuyButton)

bool GemTransactionHelper::TryBuy(int gemCost) {
    if (gemCurrency->Consume(gemCost, transactionLocation)) {
        // Listeners run before the caller gets the result.
        PurchaseSuccessful.Raise();
        return true;
    }
    if (_onPurchaseFailed) _onPurchaseFailed();
    if (_allowDefaultGemsPopup)
        BuyGemsCanvasController::Open(transactionLocation, BackdropUsage::TriggerEvent);
    return false;
}

}  // namespace ombrik
