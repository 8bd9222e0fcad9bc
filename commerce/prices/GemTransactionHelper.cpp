/*
 * Pays for something with gems and reports the outcome through an event or a callback. If a
 * display for too few gems is set, it is brought up to date on enabling and on each change of the
 * amount.
 */
#include "commerce/prices/GemTransactionHelper.h"

#include "commerce/BuyGemsCanvasController.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GemTransactionHelper, gemCurrency, transactionLocation, defaultGemCost, _allowDefaultGemsPopup,
         (_notPurchasable, Optional), PressBuyButton)

void GemTransactionHelper::OnCreated() {
    if (_notPurchasable) gemCurrency->onAmountChanged().Add(this, &GemTransactionHelper::ShowAvailability);
}

void GemTransactionHelper::ShowAvailability(double) {
    // Compares with the default cost, even if TryBuy is given another: at 50, the object shows
    // with 49 gems and hides with 50.
    if (_notPurchasable) _notPurchasable->SetActive(gemCurrency->Amount() < defaultGemCost);
}

bool GemTransactionHelper::TryBuy(int gemCost) {
    if (gemCurrency->Consume(gemCost, transactionLocation)) {
        PurchaseSuccessful.Raise();
        return true;
    }
    if (_onPurchaseFailed) _onPurchaseFailed();
    if (_allowDefaultGemsPopup)
        BuyGemsCanvasController::Open(transactionLocation, BackdropUsage::TriggerEvent);
    return false;
}

}  // namespace ombrik
