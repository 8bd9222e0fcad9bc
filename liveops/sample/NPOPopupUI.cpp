/*
 * Shows a chain of offers as a list and animates the list after each purchase. `Show` creates the
 * items from the current step on; a click goes through `PurchaseClicked`, which notes the selected
 * offer, and the result comes back as a status to `OnStatusChanged`, which finds the item by that
 * offer and starts its routines. These depend on the order of siblings: the step being bought is
 * the first child and the next one is the second.
 */
#include <algorithm>

#include "liveops/offers/FeatureSet.h"
#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/sample/FeaturePopup.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutElement.h"
#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik::Tesker {

// A step of a chain. After the purchase it shrinks away, and the steps behind it move up.
class NPOOfferItemUI : public Component {
    DESCRIBED_CLASS(NPOOfferItemUI, Component)

public:
    void SetUpNPOOfferItem(const std::shared_ptr<IFeature>& offer, std::function<void()> onClick,
                           Ref<FeaturePopup> popup, bool isLast) {
        _offer = offer;
        _popup = popup;
        _isLast = isLast;
        _purchaseButton->Setup(offer->GetPrice(), std::move(onClick));
        for (const auto& entry : offer->GetAllFeatureItems()) {
            // An entry without an item still gets a row with its quantity, but a null icon.
            const auto icon =
                entry.Item ? UIOffersConfigSO::Load()->GetItemImageById(entry.Item->Name) : nullptr;
            Instantiate(_rewardItemPrefab, _rewardsContainer)->Setup(std::to_string(entry.Quantity), icon);
        }
    }

    const std::shared_ptr<IFeature>& Offer() const { return _offer; }
    void Unlock(bool isUnlocked) { _lockedIcon->SetActive(!isUnlocked); }
    void Hide() { StartRoutine(ScaleDownAndHide()); }  // after the last step it also closes the popup

    // For an endless chain.
    void MoveToBottom() {
        // Locked at once, because in an endless chain the step can be bought again only when its
        // turn comes round.
        Unlock(false);
        StartRoutine(ScaleDownAndMove());
    }

private:
    Routine ScaleDown() {
        const Vec3 scale = Owner()->LocalScale();
        for (float elapsed = 0; elapsed < _animationDuration; elapsed += float(Clock::DeltaTime())) {
            // With the default values, 0.25 s into the 0.5 s gives the curve's middle and so half
            // the starting scale.
            Owner()->SetLocalScale(scale * _scaleCurve.Evaluate(elapsed / _animationDuration));
            co_await wait::NextFrame();
        }
        // The loop stops at the first frame past the duration without drawing the end of the
        // curve, so the final zero is set here.
        Owner()->SetLocalScale({0, 0, 0});
    }

    Routine ScaleDownAndHide() {
        co_await ScaleDown();
        // Behind the last step there is nothing to move up.
        if (_isLast) {
            _popup->Hide();
            co_return;
        }
        co_await MoveOthers();
        // Being moved to the end makes the next step the first child, which `MoveOthers` needs at
        // the following purchase.
        Owner()->SetAsLastSibling();
        Owner()->SetActive(false);
    }

    Routine ScaleDownAndMove() {
        // Read before `ScaleDown` sets it to zero, so that the item can reappear in full size at
        // the end of the list.
        const Vec3 scale = Owner()->LocalScale();
        co_await ScaleDown();
        co_await MoveOthers();
        Owner()->SetAsLastSibling();
        Owner()->SetLocalScale(scale);
    }

    Routine MoveOthers() {
        const Ref<SceneObject> list = Owner()->Parent();
        const auto layout = list->GetComponent<LayoutGroup>();
        const auto room = list->GetComponent<LayoutElement>();  // keeps the window's size meanwhile
        if (room) room->SetSize(LayoutAxis::Vertical, {.Preferred = RectTransform::Of(*list)->Height()});
        // An active layout group would put the children back in its own places and undo the
        // positions set below.
        if (layout) layout->SetEnabled(false);
        // The starting places are recorded once and serve as both start and target, so the
        // movement doesn't build up errors from frame to frame.
        std::vector<Vec3> places;
        for (const auto& child : list->Children()) places.push_back(child->LocalPosition());
        // The next step is unlocked as the slide begins. With a single child there is none.
        if (places.size() > 1) {
            if (const auto next = list->Child(1)->GetComponent<NPOOfferItemUI>()) next->Unlock(true);
        }
        // The slide is shorter than the shrinking: 0.5 s gives about 0.38 s.
        const float length = _animationDuration / 1.3f;
        for (float elapsed = 0; elapsed < length; elapsed += float(Clock::DeltaTime())) {
            // Clamped so that a curve that overshoots can't carry a step past its target.
            const float t = std::clamp(_positionLerpCurve.Evaluate(elapsed / length), 0.0f, 1.0f);
            // Each child moves to the place before it: with places at 0, -100 and -200 and t at
            // 0.5, the second is at -50 and the third at -150. The child count is read again each
            // frame, as it may change during the wait.
            for (int i = 1; i < std::min(list->ChildCount(), int(places.size())); ++i)
                list->Child(i)->SetLocalPosition(Lerp(places[i], places[i - 1], t));
            co_await wait::NextFrame();
        }
        if (layout) layout->SetEnabled(true);
        if (room) room->SetSize(LayoutAxis::Vertical, {});
    }

    Curve _scaleCurve = Curve::Linear(0, 1, 1, 0);
    Curve _positionLerpCurve = Curve::Linear(0, 0, 1, 1);
    float _animationDuration = 0.5f;
    Ref<RewardItemUI> _rewardItemPrefab;
    Ref<OfferPurchaseBtnUI> _purchaseButton;
    Ref<SceneObject> _rewardsContainer;
    Ref<SceneObject> _lockedIcon;
    std::shared_ptr<IFeature> _offer;
    Ref<FeaturePopup> _popup;
    bool _isLast = false;
};
DESCRIBE(NPOOfferItemUI, _scaleCurve, _positionLerpCurve, _animationDuration, _rewardItemPrefab,
         _purchaseButton, _rewardsContainer, _lockedIcon)

// A chain, beginning with the step to buy next.
class NPOPopupUI : public FeaturePopup {
    DESCRIBED_CLASS(NPOPopupUI, FeaturePopup)

public:
    void Show() override {
        Owner()->SetActive(true);
        ShowLoading(false);
        // The feature must be an `NPO`, as the result of the cast is used without a check.
        _npo = std::dynamic_pointer_cast<NPO>(_feature);
        _titleText->SetText(_npo->Visual.Title);
        const int count = _npo->TotalChainSteps();
        for (int i = 0; i < count; ++i) {
            // With 5 steps and `CurrentStep` 3, an endless chain shows 3, 4, 0, 1, 2 and any other
            // shows 3, 4. Step 4 gets `isLast`, since 3 + 1 + 1 equals the count.
            int index = _npo->CurrentStep + i;
            if (index >= count) {
                if (!_npo->IsEndless) break;
                index -= count;
            }
            const auto offer = _npo->Features.at(index);
            const auto item = Instantiate(_offerItemPrefab, _offersContainer);
            item->SetUpNPOOfferItem(
                offer, [this, offer] { PurchaseClicked(offer); }, this, _npo->CurrentStep + i + 1 == count);
            item->Unlock(i == 0);
            _offersNPO.push_back(item);
        }
    }

    void OnStatusChanged(const std::string& status) override {
        FeaturePopup::OnStatusChanged(status);
        const bool isBought = status == FeatureSetStatus::SubFeaturePurchaseSuccess;
        // Both results lift the loading screen, but after a failure the list stays as it is and
        // the step can be tried again.
        if (isBought || status == FeatureSetStatus::SubFeaturePurchaseFailed) ShowLoading(false);
        if (!isBought) return;
        // Compares pointers, so it finds the item made for the very offer that `PurchaseClicked`
        // selected.
        const auto bought = std::ranges::find_if(
            _offersNPO, [&](const auto& item) { return item->Offer() == _npo->SelectedFeature; });
        if (bought == _offersNPO.end()) return;
        if (_npo->IsEndless)
            (*bought)->MoveToBottom();
        else
            (*bought)->Hide();
    }

private:
    void PurchaseClicked(const std::shared_ptr<IFeature>& offer) {
        // Locked steps have a working button too; this check against the chain's present step is
        // what keeps them from being bought early.
        if (offer->Id != _npo->Features.at(_npo->CurrentStep)->Id) return;
        // Set before the purchase starts, because `OnStatusChanged` looks up the bought item by
        // it.
        _npo->SelectedFeature = offer;
        ShowLoading(true);
        Purchase();
    }

    Ref<NPOOfferItemUI> _offerItemPrefab;
    Ref<SceneObject> _offersContainer;
    Ref<Text> _titleText;
    std::shared_ptr<NPO> _npo;
    // In the order of creation; moving an item in the list on screen doesn't change its place
    // here.
    std::vector<Ref<NPOOfferItemUI>> _offersNPO;
};
DESCRIBE(NPOPopupUI, _offerItemPrefab, _offersContainer, _titleText)

}  // namespace ombrik::Tesker
