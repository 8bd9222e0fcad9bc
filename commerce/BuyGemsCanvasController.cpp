#include "commerce/BuyGemsCanvasController.h"

#include "commerce/prices/PurchaseButton.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BuyGemsCanvasController)

Ref<BuyGemsCanvasController> BuyGemsCanvasController::Open(TransactionLocation location,
                                                           BackdropUsage backdrop) {
    return Popup::New<BuyGemsCanvasController>({}, false)
        .OnOpen([location](BuyGemsCanvasController& popup) { popup.SetTransactionLocation(location); })
        .SetBackdrop(backdrop)
        .Build();
}

void BuyGemsCanvasController::SetTransactionLocation(TransactionLocation location) {
    for (const auto& button : Owner()->GetComponentsInChildren<PurchaseButton>(true))
        button->OverrideTransactionLocation(location);
}

}  // namespace ombrik
