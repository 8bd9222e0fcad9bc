#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class IMode;
class PurchaseShopController;
class RerollButton;

// What another choice of offers costs in a shop.
class ShopRerollController {
public:
    ShopRerollController() = default;
    ShopRerollController(Ref<RerollButton> button, Ref<RerollButton> buttonAB)
        : _button(button), _buttonAB(buttonAB) {}

    Ref<RerollButton> ActiveButton() const;  // of the variant in use; null in a shop without one
    int Price() const { return _price; }
    int FreeRerolls() const { return _freeRerolls; }

    void SetupButtons(PurchaseShopController& shop);
    void GrantInitialFreeRerolls(bool isPremiumShop, const IMode* mode);
    void AddModeFreeRerolls(const IMode* mode);
    void AddFreeRerolls(int count);
    void RefreshInitialCost();
    void ConsumeReroll();  // by the player, who has paid for it
    static bool ShouldAutoReroll(const IMode* mode);

private:
    Ref<RerollButton> _button, _buttonAB;
    int _freeRerolls = 0;
    int _price = 0;
};

}  // namespace ombrik
