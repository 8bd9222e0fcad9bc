#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class IMode;
class PurchaseShopController;
class RerollButton;

// Computes the price of a reroll.
class ShopRerollController {
public:
    ShopRerollController() = default;
    ShopRerollController(Ref<RerollButton> button, Ref<RerollButton> buttonAB)
        : _button(button), _buttonAB(buttonAB) {}

    Ref<RerollButton> ActiveButton() const;  // the button of the player's variant; null if the shop has none
    int Price() const { return _price; }
    int FreeRerolls() const { return _freeRerolls; }

    void SetupButtons(PurchaseShopController& shop);
    void GrantInitialFreeRerolls(bool isPremiumShop, const IMode* mode);
    void AddModeFreeRerolls(const IMode* mode);
    void AddFreeRerolls(int count);
    void RefreshInitialCost();
    void Restore(int freeRerolls, int price);  // of a visit that goes on
    void ConsumeReroll();                      // call it for a reroll that the player has paid
    static bool ShouldAutoReroll(const IMode* mode);

private:
    Ref<RerollButton> _button, _buttonAB;
    int _freeRerolls = 0;
    int _price = 0;
};

}  // namespace ombrik
