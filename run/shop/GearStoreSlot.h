#pragma once

#include <optional>

#include "board/gear/IGearHolder.h"
#include "platform/core/Announcement.h"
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
    Announcement<GearStoreSlot&> OnGearChanged;  // raised when a gear has been put into the slot or taken out

    const Ref<GearController>& GearDisplay() const { return _gearDisplay; }
    void SetPaymentMode(PaymentMode payment, int basePrice);  // `basePrice` is in diamonds
    PaymentMode Payment() const { return _payment; }
    void SetFree();
    // Whether the next gear costs half; empty: chance decides.
    void SetNextLuck(std::optional<bool> isLucky) { _nextLuck = isLucky; }
    bool HasDiscount() const;
    void RefreshCostDisplay(int cost);  // shows this price in coins, without a discount
    void RestoreRewardedVideoPayment();
    void SetRewardedVideoDisabled(bool isDisabled) { _rewardedVideoDisabled = isDisabled; }
    void SetRewardedVideoId(const std::string& id);
    void SetStatusToNull();  // shows no price
    void RefreshAffordability();
    void Fade(float alpha, float duration);
    void Discard();                           // destroys the offer
    void Attach(GearController& gear) const;  // it turns with the slot, and has the same size as on the board

    Ref<SceneObject> HolderObject() const override { return Owner(); }
    float DefaultRotation() const override { return 0; }
    float ScaleMultiplier() const override { return _scaleMultiplier; }
    bool CanBeUsedInSwaps() const override { return false; }
    void RemoveGear(GearController& gear) override;
    void AddGear(GearController& gear) override;

    void OnCreated() override;
    void OnEnabled() override { EnforceCounters(true); }  // offers hide while a gear of the board is held
    void OnDisabled() override { EnforceCounters(false); }

private:
    bool IsLucky(const GearController& gear) const;
    void ShowPrice();
    void EnforceCounters(bool isOn);

    float _scaleMultiplier = 1.5f;
    Vec3 _restingScale{1, 1, 1};  // its scale without animations
    Ref<SceneObject> _targetRestingPosition;
    Ref<Animator> _anim;
    Ref<WorldText> _displayCostText;
    Ref<SceneObject> _yesAffordParent, _noAffordParent;
    Ref<SceneObject> _purchaseRootParent, _freeRootParent;  // shown with a price, and with a video
    bool _gemStatus = false;                                // never shows a price, only the look for videos
    Ref<SceneObject> _discountTag;
    Ref<RewardedADButtonController> _rewardedADButtonController;
    Ref<FadeGroup> _fadeGroup;
    Ref<GearController> _gearDisplay;
    PaymentMode _payment = PaymentMode::Coins;
    int _basePrice = 0;
    std::optional<bool> _nextLuck;
    bool _rewardedVideoDisabled = false;
    Connection _failedPurchase, _selection;
};

}  // namespace ombrik
