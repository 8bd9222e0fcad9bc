#pragma once

#include "items/currencies/CurrencySO.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class Text;

// An entry of a shop: its picture and how much it is.
class ShopItemDisplay : public Component {
    DESCRIBED_CLASS(ShopItemDisplay, Component)

public:
    void Init(const Ref<Sprite>& icon, int quantity);

private:
    Ref<Image> _icon;
    Ref<Text> _quantityText;
};

// Shows its object while the player owns some of a currency.
class ShopPriceButtonWarningCurrencyCoupler : public Component {
    DESCRIBED_CLASS(ShopPriceButtonWarningCurrencyCoupler, Component)

public:
    void OnCreated() override;
    void OnFirstFrame() override { Refresh(0); }

private:
    void Refresh(double change);
    Ref<CurrencySO> _currency;
};

}  // namespace ombrik
