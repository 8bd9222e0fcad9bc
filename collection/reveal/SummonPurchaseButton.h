#pragma once

#include "commerce/prices/PurchaseButton.h"

namespace ombrik {

// The price of a summon. Players who can't pay it are offered gems at once, on whatever page they are.
class SummonPurchaseButton : public PurchaseButton {
    DESCRIBED_CLASS(SummonPurchaseButton, PurchaseButton)

protected:
    void Press() override;
};

}  // namespace ombrik
