/*
 * Opens the popup that sells gems and tells its purchase buttons where it was opened from. Code
 * can call Open, while content can use the opener component; both pass the location on in an
 * OnOpen callback. While the popup is enabled it listens for the purchase that ends adverts and
 * updates its tags.
 */
#include "commerce/BuyGemsCanvasController.h"

#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

DESCRIBE(BuyGemsCanvasController, _noAdsTags)
DESCRIBE(BuyGemsPopupOpener, _transactionLocation)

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

void BuyGemsCanvasController::OnEnabled() {
    Popup::OnEnabled();
    GetFullScreenInterstitialService()->OnNoAdsPurchased.Add(this, &BuyGemsCanvasController::Refresh);
    // The popup doesn't listen while it is disabled, so it has to catch up with the present state
    // here.
    Refresh();
}

void BuyGemsCanvasController::OnDisabled() {
    // The service may no longer exist when the popup is disabled, and then there is nothing to
    // unsubscribe from.
    if (const auto adverts = BaseGameContext::TryGet<FullScreenInterstitialService>())
        adverts->OnNoAdsPurchased.Remove(this, &BuyGemsCanvasController::Refresh);
    Popup::OnDisabled();
}

void BuyGemsCanvasController::Refresh() {
    SetShown(_noAdsTags, GetFullScreenInterstitialService()->ShouldActivateNoAdsSign());
}

PopupBuilder<BuyGemsCanvasController> BuyGemsPopupOpener::CreatePopupBuilder() {
    // Keeps what the base builder has set up. The location is copied into the callback, which
    // therefore doesn't need the opener to be alive.
    return APopupOpener::CreatePopupBuilder()
        .SetBackdrop(BackdropUsage::TriggerEvent)
        .OnOpen([location = _transactionLocation](BuyGemsCanvasController& popup) {
            popup.SetTransactionLocation(location);
        });
}

}  // namespace ombrik
