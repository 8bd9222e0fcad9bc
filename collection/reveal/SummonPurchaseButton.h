#pragma once

#include "commerce/prices/PurchaseButton.h"

namespace ombrik {

// The price of a summon. Whoever can't pay it is offered gems at once, wherever they are.
class SummonPurchaseButton : public PurchaseButton {
    DESCRIBED_CLASS(SummonPurchaseButton, PurchaseButton)

public:
    void Purchase() override;
};

}  // namespace ombrik
