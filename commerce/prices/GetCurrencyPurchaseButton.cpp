/*
 * Carries out the purchase if it can be paid; otherwise it offers more currency and reports the
 * press as unsuccessful.
 */
#include "commerce/prices/GetCurrencyPurchaseButton.h"

#include "framework/popups/Popup.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GetCurrencyPurchaseButton, PopUpId)

void GetCurrencyPurchaseButton::Press() {
    if (IsPurchasable()) return ExecutePurchase();
    if (OffersGems())
        ShowGetMoreGems(TransactionLocation::NotEnoughCurrency, [id = PopUpId] { Popup::Close(id); });
    else
        OfferMore();
    RaiseOnComplete(false);
}

// Both colours are white, so the price looks the same whichever applies.
void GetCurrencyPurchaseButton::SetPriceText() { ShowPrice({1, 1, 1, 1}, {1, 1, 1, 1}); }

}  // namespace ombrik
