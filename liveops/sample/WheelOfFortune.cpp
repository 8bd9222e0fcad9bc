/*
 * Builds a wheel with one slice for each reward and turns it to the reward that the Spin offer has
 * drawn. A click only asks the offer to spin; the wheel starts to roll when the status
 * SpinCompleted comes back. With PAY_FIRST the purchase button pays for the spin, and the reward
 * window opens after the turn. With SPIN_FIRST the turn comes first, then the reward is offered
 * for sale beside the rerolls, and the window opens once the purchase is rewarded.
 */
#include <fmt/format.h>

#include <algorithm>

#include "liveops/offers/Spin.h"
#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/sample/FeaturePopup.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/TeskerLog.h"

namespace ombrik::Tesker {

namespace {

// An entry may have no item. It then has an empty name and a null icon, so the callers below need
// no test.
std::string NameOf(const ItemToQuantity& entry) { return entry.Item ? entry.Item->Name : ""; }
Ref<Sprite> IconOf(const ItemToQuantity& entry) {
    return entry.Item ? UIOffersConfigSO::Load()->GetItemImageById(entry.Item->Name) : nullptr;
}
void SetActive(const auto& component, bool isActive) { component->Owner()->SetActive(isActive); }

}  // namespace

// A slice of the wheel.
class WheelPie : public Component {
    DESCRIBED_CLASS(WheelPie, Component)

public:
    void Setup(float angle, const Reward& reward, float fillAmount, Color color) {
        // Half the slice's angle puts the content in its middle: 30 degrees when six rewards have
        // 60 each. AngleToReward counts on this offset.
        _contentPivot->SetLocalRotation(Quaternion::FromEuler({0, 0, angle / 2}));
        _sliceImage->SetFillAmount(fillAmount);
        _sliceImage->SetColor(color);
        for (const auto& entry : reward.Items) {
            _label->SetText(std::to_string(entry.Quantity));
            _icon->SetSprite(IconOf(entry));
        }
    }

private:
    Ref<Text> _label;
    Ref<Image> _sliceImage, _icon;
    Ref<SceneObject> _contentPivot;
};
DESCRIBE(WheelPie, _label, _sliceImage, _icon, _contentPivot)

// Turns to the reward that its offer has drawn. The pointer is at the top.
class WheelOfFortune : public FeaturePopup {
    DESCRIBED_CLASS(WheelOfFortune, FeaturePopup)

public:
    void Show() override {
        // The cast gives null for a missing feature as well as for one of another type. Hide copes
        // with this, since it tests _spin before using it.
        const auto spin = std::dynamic_pointer_cast<Spin>(_feature);
        if (!spin) {
            TeskerLog::LogError("WHEEL_OF_FORTUNE", "Feature is null or not a Spin feature");
            return Hide();
        }
        Owner()->SetActive(true);
        ShowLoading(false);
        _rerollLimit->SetActive(false);
        _rewardWindow->SetActive(false);
        _rewardWindowCloseButton->Clicked.Add(this, [this] { Hide(); });
        _spinButton->Clicked.Add(this, &WheelOfFortune::SpinClicked);
        GenerateWheel(spin);
    }

    void Hide() override {
        // Which status proves payment depends on the order. With SPIN_FIRST the money comes last,
        // so the purchase must be rewarded; otherwise it came before the spin, and a completed
        // spin is enough. Closing the popup without paying leaves the spin's conditions as they
        // are.
        const bool isPaid = _spin && _spin->Status() == (_spin->SpinType == SpinType::SPIN_FIRST
                                                             ? FeatureStatus::PurchaseRewarded
                                                             : SpinStatus::SpinCompleted);
        if (isPaid) _spin->ResetConditions(ConditionFlags::Spin);  // it can be turned again
        FeaturePopup::Hide();
    }

    void Purchase() override {
        // Shown before the base class starts the purchase, so that a status raised during that
        // call can take it away again. In the other order the loading display could stay.
        ShowLoading(true);
        FeaturePopup::Purchase();
    }

    void OnStatusChanged(const std::string& status) override {
        FeaturePopup::OnStatusChanged(status);
        const bool isRewarded = status == FeatureStatus::PurchaseRewarded;
        if (isRewarded || status == FeatureStatus::PurchaseFailed || status == SpinStatus::RerollPurchased ||
            status == SpinStatus::RerollFailed)
            ShowLoading(false);
        // With PAY_FIRST the window must wait for the wheel, so Turn opens it instead.
        if (isRewarded && _spin->SpinType == SpinType::SPIN_FIRST) ShowReward();
        // The one place that starts a roll.
        if (status == SpinStatus::SpinCompleted) Roll();
    }

    // Adds slices and removes none, so it expects a wheel that is still empty. UIFactory creates a
    // new popup for each feature it shows.
    void GenerateWheel(const std::shared_ptr<Spin>& spin) {
        _spin = spin;
        const int count = static_cast<int>(spin->Rewards.size());
        _anglePerReward = 360.0f / float(count);
        for (int i = 0; i < count; ++i) {
            const auto slice = Instantiate(_slicePrefab, _wheelTransform);
            // Colours repeat when there are more rewards than colours: with three colours, slice 7
            // takes colour 7 % 3 = 1. The list of colours must not be empty, or the remainder
            // would divide by zero.
            slice->Setup(_anglePerReward, *spin->Rewards[i], 1.0f / float(count),
                         _sliceColors.at(i % _sliceColors.size()));
            // Slices follow one another in the negative direction, slice 2 of six at -120 degrees.
            // AngleToReward adds the same amount back to bring a slice to the pointer.
            slice->Owner()->SetLocalRotation(Quaternion::FromEuler({0, 0, -_anglePerReward * float(i)}));
        }
        SetupOffers();
    }

private:
    void SetupOffers() {
        if (_spin->SpinType == SpinType::PAY_FIRST) {
            _purchaseButtonText->SetText("Get your spin for only");
            _bottomObject->SetActive(true);
            SetActive(_rerollButton, false);
            SetActive(_spinButton, false);
            // Here the button calls SpinWheel and not Purchase, which is used when the reward
            // itself is for sale.
            _purchaseButton->Setup(_spin->SpinPrice, [this] { _spin->SpinWheel(); });
            return;
        }
        // A negative index means that no reward is drawn yet. If the offer was already turned when
        // the popup opens, the result is restored and no new first spin is offered.
        const bool wasTurned = _spin->RewardIndex() >= 0 && (_spin->RerollCount() != 0 || _spin->SpinUsed());
        SetActive(_spinButton, !wasTurned);
        _bottomObject->SetActive(wasTurned);
        if (!wasTurned) return;
        SetupReroll();
        DisplayReward();
        // Puts the wheel at the reward at once, without a turn.
        SetAngle(_angle + AngleToReward());
    }

    void SpinClicked() {
        // Hidden before the offer is asked, so that a second click can't ask again.
        SetActive(_spinButton, false);
        SetupReroll();
        if (!_isSpinning) _spin->SpinWheel();
    }

    void BuyReroll() {
        // Stays until OnStatusChanged hears that the reroll was purchased or failed.
        ShowLoading(true);
        _spin->Reroll();
    }

    void SetupReroll() {
        _rerollButton->Setup(_spin->RerollPrice, [this] { BuyReroll(); });
        _rerollButtonText->SetText(fmt::format("{} REROLL LEFT", _spin->RerollLimit - _spin->RerollCount()));
    }

    // Relative to the wheel's present angle.
    float AngleToReward() const {
        // At most a quarter of a slice to either side of its middle. The edges are half a slice
        // away, so the wheel can't stop on a border or in the next slice.
        const float shift = Random::Looks().Float(-0.25f, 0.25f);
        const int turns = Random::Looks().Int(8, 10);
        // With six rewards, index 2, the wheel at 0, no shift and 8 turns: 120 - 210 + 2880 =
        // 2790. The slice's content lies at -120 + 30 = -90 on the wheel and so ends at 2700,
        // which is seven and a half turns, the half turn being the 180 in the formula. Whole turns
        // don't change the slice that is reached. Subtracting _angle makes the result a distance,
        // which the callers add to the present angle.
        return _anglePerReward * float(_spin->RewardIndex()) - (_anglePerReward * 0.5f + 180) - _angle +
               360 * float(turns) + _anglePerReward * shift;
    }

    void Roll() {
        if (_isSpinning) return;
        // After a reroll the previous reward and its price would otherwise remain visible during
        // the turn. DisplayReward brings this part back.
        _bottomObject->SetActive(false);
        // Set before the routine starts, because Turn clears it at the end.
        _isSpinning = true;
        StartRoutine(Turn(AngleToReward()));
    }

    Routine Turn(float degrees) {
        const float start = _angle;
        for (float elapsed = 0; elapsed < _spinDuration;) {
            elapsed += float(Clock::DeltaTime());
            // Each frame computes the angle from the start and the elapsed time, not from the last
            // frame, so the frame rate doesn't add up errors. The clamp keeps the wheel between
            // start and goal even where the curve leaves 0 to 1.
            SetAngle(start +
                     degrees * std::clamp(_decelerationCurve.Evaluate(elapsed / _spinDuration), 0.0f, 1.0f));
            co_await wait::NextFrame();
        }
        // Lands exactly on the goal, whatever value the curve ends with. With a duration of zero
        // the loop is skipped and this line does the whole turn.
        SetAngle(start + degrees);
        _isSpinning = false;
        if (_spin->SpinType == SpinType::PAY_FIRST) {
            // Leaves the stopped wheel in view for half a second before the window opens.
            co_await wait::Seconds(0.5);
            ShowReward();
        } else {
            DisplayReward();
        }
    }

    void SetAngle(float degrees) {
        _angle = degrees;
        _wheelTransform->SetLocalRotation(Quaternion::FromEuler({0, 0, degrees}));
    }

    void DisplayReward() {
        // From here on the button buys the reward. This method isn't reached with PAY_FIRST, where
        // the same button pays for the spin.
        _purchaseButton->Setup(_spin->SpinPrice, [this] { Purchase(); });
        // Either the reroll button or the notice of the limit is visible, not both. With a limit
        // of 2 the notice appears after the second reroll, with 0 at once.
        const bool isOver = _spin->RerollCount() >= _spin->RerollLimit;
        SetActive(_rerollButton, !isOver);
        _rerollLimit->SetActive(isOver);
        _rerollButtonText->SetText(fmt::format("{} REROLL LEFT", _spin->RerollLimit - _spin->RerollCount()));
        _rerollLimitText->SetText(
            fmt::format("You reached the Spin limit of {} rerolls!", _spin->RerollLimit));
        for (const auto& entry : _spin->RewardObtained()->Items) {
            _rewardDisplayText->SetText(fmt::format("{} {}", entry.Quantity, NameOf(entry)));
            _purchaseButtonText->SetText(fmt::format("Get {} {} for only", entry.Quantity, NameOf(entry)));
        }
        _bottomObject->SetActive(true);
    }

    void ShowReward() {
        _rewardWindow->SetActive(true);
        for (const auto& entry : _spin->RewardObtained()->Items) {
            _rewardWindowText->SetText(fmt::format("You've got {} {}!", entry.Quantity, NameOf(entry)));
            _rewardWindowIcon->SetSprite(IconOf(entry));
        }
    }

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

    // Null until GenerateWheel has run.
    std::shared_ptr<Spin> _spin;
    float _anglePerReward = 0;
    // In degrees and not reduced to 0 to 360, since Turn moves evenly across many full turns.
    float _angle = 0;
    bool _isSpinning = false;
};
DESCRIBE(WheelOfFortune, _wheelTransform, _sliceColors, _slicePrefab, _rewardDisplayText, _purchaseButtonText,
         _rerollButtonText, _rerollLimitText, _rewardWindowText, _spinDuration, _decelerationCurve,
         _purchaseButton, _rerollButton, _bottomObject, _rerollLimit, _rewardWindow, _rewardWindowIcon,
         _rewardWindowCloseButton, _spinButton)

}  // namespace ombrik::Tesker
