#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class Button;
class Sprite;

// The button that ends a visit to the shop. Before a hard fight another one stands in its place.
class ShopFightButton {
public:
    ShopFightButton() = default;
    // `hard` may be null: then the usual one is for all fights.
    ShopFightButton(Ref<Button> usual, Ref<Button> hard) : _usual(usual), _hard(hard) {}

    Ref<Button> Active() const;
    void UpdateFightButtonVariant();  // the one for the coming fight, unless lessons hide it
    void SetVisible(bool isVisible);

    // A locked one can't be pressed, and shows that sprite until it is unlocked.
    void Lock(const Ref<Sprite>& lockedSprite);
    void Unlock();

private:
    Ref<Button> _usual, _hard;
    bool _isVisible = true;
    Ref<Button> _locked;  // or null
    Ref<Sprite> _usualDisabledSprite;
};

}  // namespace ombrik
