/*
 * Declares a popup that builds a wheel from slice components and turns it in a coroutine. Callers
 * use the overrides of FeaturePopup, and OnStatusChanged brings in the offer's progress. The
 * private steps share the offer, the present angle and the flag that a turn is running, so a
 * change to one of them touches both display and animation.
 */
#pragma once

#include "liveops/sample/FeaturePopup.h"
#include "platform/data/Geometry.h"

namespace ombrik::Tesker {

class Spin;

// A slice of the wheel.
class WheelPie : public Component {
    DESCRIBED_CLASS(WheelPie, Component)

public:
    // The angle is in degrees, and fillAmount is the same share of a full circle: eight slices
    // have 45 and 0.125.
    void Setup(float angle, const Reward& reward, float fillAmount, Color color);

private:
    Ref<Text> _label;
    Ref<Image> _sliceImage, _icon;
    Ref<SceneObject> _contentPivot;
};

// Turns to the reward that its offer has drawn. The pointer is at the top.
class WheelOfFortune : public FeaturePopup {
    DESCRIBED_CLASS(WheelOfFortune, FeaturePopup)

public:
    void Show() override;
    void Hide() override;
    void Purchase() override;
    void OnStatusChanged(const std::string& status) override;
    void GenerateWheel(const std::shared_ptr<Spin>& spin);

private:
    void SetupOffers();
    void SpinClicked();
    void BuyReroll();
    void SetupReroll();
    float AngleToReward() const;  // relative to the wheel's present angle
    void Roll();
    // Takes the distance to turn, whereas SetAngle takes the angle to end at.
    Routine Turn(float degrees);
    void SetAngle(float degrees);
    void DisplayReward();
    void ShowReward();

    Ref<SceneObject> _wheelTransform;
    std::vector<Color> _sliceColors;
    Ref<WheelPie> _slicePrefab;
    Ref<Text> _rewardDisplayText, _purchaseButtonText, _rerollButtonText, _rerollLimitText, _rewardWindowText;
    float _spinDuration = 1.5f;
    Curve _decelerationCurve = {{{0, 0, 2.5f}, {1, 1, 0.0f}}};
    Ref<OfferPurchaseBtnUI> _purchaseButton, _rerollButton;
    Ref<SceneObject> _bottomObject, _rerollLimit, _rewardWindow;
    Ref<Image> _rewardWindowIcon;
    Ref<Button> _rewardWindowCloseButton, _spinButton;

    std::shared_ptr<Spin> _spin;
    float _anglePerReward = 0;
    float _angle = 0;
    bool _isSpinning = false;
};

}  // namespace ombrik::Tesker
