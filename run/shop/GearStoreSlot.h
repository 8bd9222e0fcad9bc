#pragma once

#include "board/gear/IGearHolder.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "run/shop/PaymentMode.h"

namespace ombrik {

class Animator;
class FadeGroup;
class RewardedADButtonController;
class WorldText;

// Offers a gear, with its price. The player buys it by dragging it onto the board.
class GearStoreSlot : public Component, public IGearHolder {
    DESCRIBED_CLASS(GearStoreSlot, Component)

public:
    Event<GearStoreSlot&> OnGearChanged;

    const Ref<GearController>& GearDisplay() const { return _gearDisplay; }
    void SetPaymentMode(PaymentMode payment, int basePrice);
    void RestoreRewardedVideoPayment() { SetPaymentMode(PaymentMode::RewardedVideo, _basePrice); }
    void SetStatusToNull();  // shows no price
    void RefreshAffordability();
    void Fade(float alpha, float duration);

    Ref<SceneObject> HolderObject() const override { return Owner(); }
    float DefaultRotation() const override { return 0; }
    float ScaleMultiplier() const override { return _scaleMultiplier; }
    bool CanBeUsedInSwaps() const override { return false; }
    void RemoveGear(GearController& gear) override;
    void AddGear(GearController& gear) override;

    void OnCreated() override;

private:
    void PurchaseFailed(GearController& gear);
    void SelectionChanged(GearController& gear, bool isHeld);

    float _scaleMultiplier = 1.5f;
    Ref<SceneObject> _targetRestingPosition;
    Ref<Animator> _anim;
    Ref<WorldText> _displayCostText;
    Ref<SceneObject> _yesAffordParent, _noAffordParent;
    Ref<SceneObject> _purchaseRootParent, _freeRootParent;
    Ref<RewardedADButtonController> _rewardedADButtonController;
    Ref<FadeGroup> _fadeGroup;
    Ref<GearController> _gearDisplay;
    PaymentMode _payment = PaymentMode::Coins;
    int _basePrice = 0;
    Connection _failedPurchase, _selection;
};

}  // namespace ombrik
