#pragma once

#include "commerce/prices/PurchaseButton.h"

namespace ombrik {

// A price in gems on a popup that sells another currency. Whoever can't pay it is offered gems, and the popup makes way for
// the shop.
class GetCurrencyPurchaseButton : public PurchaseButton {
    DESCRIBED_CLASS(GetCurrencyPurchaseButton, PurchaseButton)

public:
    void Purchase() override;

    std::string PopUpId;  // of the popup

protected:
    void SetPriceText() override;
};

}  // namespace ombrik
