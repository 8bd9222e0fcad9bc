#pragma once

#include <vector>

#include "commerce/prices/IAPButtonController.h"
#include "common/GameState.h"
#include "framework/popups/Popup.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class Animator;

DESCRIBED_ENUM(SpeedButtonState, HIDDEN, FORESHADOWED, PURCHASABLE, OWNED_INACTIVE, OWNED_ACTIVE)

// Says when the button can be used. It closes by itself.
class SpeedUpInfoTooltip : public Component {
    DESCRIBED_CLASS(SpeedUpInfoTooltip, Component)

public:
    void Display();
    void OnEnabled() override;
    void OnDisabled() override { _phases = {}; }

private:
    Ref<Text> _text;
    Tween _disableTween;
    ScopedConnection _phases;  // while it is enabled
};

// The button in a fight that doubles the speed. If the player doesn't own that, it offers it for sale.
class SpeedUpButtonActivationController : public Component {
    DESCRIBED_CLASS(SpeedUpButtonActivationController, Component)

public:
    SpeedButtonState ComputeState() const;
    void OnPressed();

    void OnFirstFrame() override;

private:
    void ApplyState();

    Ref<SceneObject> _activeRoot, _inactiveRoot, _foreshadowRoot;
    Ref<SceneObject> _shopMark;  // shown if it has to be bought first; may be null
    Ref<Text> _price;
    Ref<SceneObject> _adRoot, _timerRoot;  // of an older form; may be null
    Ref<Animator> _anim;                   // may be null
    std::vector<Ref<Text>> _speedTexts;
    Ref<SpeedUpInfoTooltip> _foreshadowTooltip;
    bool _isForeshadowed = false;
};

class ASpeedUpButtonController : public IAPButtonController {
    DESCRIBED_CLASS(ASpeedUpButtonController, IAPButtonController)

public:
    std::string IAPProductKey() const override;
    bool CanBePurchased() const override;
};

// Sells the double speed in the shop, until the player owns it.
class ShopSpeedUpButtonController : public ASpeedUpButtonController {
    DESCRIBED_CLASS(ShopSpeedUpButtonController, ASpeedUpButtonController)

public:
    void OnFirstFrame() override;

protected:
    void PurchaseCompleted() override;
};

// Sells the double speed in a popup during a fight, which then continues at that speed.
class PopupSpeedUpButtonController : public ASpeedUpButtonController {
    DESCRIBED_CLASS(PopupSpeedUpButtonController, ASpeedUpButtonController)

protected:
    void PurchaseCompleted() override;
    void InitializationCompleted(bool works) override;
};

// The fight is paused while it is open.
class SpeedUpPopupController : public Popup {
    DESCRIBED_CLASS(SpeedUpPopupController, Popup)

public:
    void OnNoThanksPressed() { Close(); }
    void OnEnabled() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    std::vector<Ref<SceneObject>> _noAdsTags;
};

}  // namespace ombrik
