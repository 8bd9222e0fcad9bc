#pragma once

#include "commerce/prices/PurchaseButton.h"

namespace ombrik {

class ILevelupScreen;

// Pays for feeding, and asks first when something precious or the last gear of a kind is about to be eaten.
class LevelupPurchaseButton : public PurchaseButton {
    DESCRIBED_CLASS(LevelupPurchaseButton, PurchaseButton)

public:
    using PurchaseButton::Initialize;
    void Initialize(const ILevelupScreen& screen) { _screen = &screen; }  // which has to outlive the button
    void SetStateNogear(bool isEmpty);

protected:
    void ExecutePurchase() override;

private:
    std::string Question() const;  // empty: there is nothing to ask

    Ref<SceneObject> _noGearSelected;
    const ILevelupScreen* _screen = nullptr;
};

}  // namespace ombrik
