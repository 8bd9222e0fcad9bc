#pragma once

#include "commerce/prices/PurchaseButton.h"

namespace ombrik {

// A price in gems on a popup that sells another currency. If the player can't pay it, he is offered gems, and
// the popup closes for the shop.
class GetCurrencyPurchaseButton : public PurchaseButton {
    DESCRIBED_CLASS(GetCurrencyPurchaseButton, PurchaseButton)

public:
    std::string PopUpId;  // of the popup

protected:
    void Press() override;
    void SetPriceText() override;
};

}  // namespace ombrik
