#include "liveops/sample/NPOPopupUI.h"

#include <algorithm>

#include "liveops/offers/FeatureSet.h"
#include "liveops/package/UIOffersConfigSO.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutElement.h"
#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik::Tesker {

DESCRIBE(NPOOfferItemUI, _scaleCurve, _positionLerpCurve, _animationDuration, _rewardItemPrefab,
         _purchaseButton, _rewardsContainer, _lockedIcon)
DESCRIBE(NPOPopupUI, _offerItemPrefab, _offersContainer, _titleText)

void NPOOfferItemUI::SetUpNPOOfferItem(const std::shared_ptr<IFeature>& offer, std::function<void()> onClick,
                                       Ref<NPOPopupUI> popup, bool isLast) {
    _offer = offer;
    _popup = popup;
    _isLast = isLast;
    _purchaseButton->Setup(offer->GetPrice(), std::move(onClick));
    for (const auto& entry : offer->GetAllFeatureItems()) {
        const auto icon = entry.Item ? UIOffersConfigSO::Load()->GetItemImageById(entry.Item->Name) : nullptr;
        Instantiate(_rewardItemPrefab, _rewardsContainer)->Setup(std::to_string(entry.Quantity), icon);
    }
}

void NPOOfferItemUI::Unlock(bool isUnlocked) { _lockedIcon->SetActive(!isUnlocked); }

void NPOOfferItemUI::Hide() { StartRoutine(ScaleDownAndHide()); }

void NPOOfferItemUI::MoveToBottom() {
    Unlock(false);
    StartRoutine(ScaleDownAndMove());
}

Routine NPOOfferItemUI::ScaleDown() {
    const Vec3 scale = Owner()->LocalScale();
    for (float elapsed = 0; elapsed < _animationDuration; elapsed += float(Clock::DeltaTime())) {
        Owner()->SetLocalScale(scale * _scaleCurve.Evaluate(elapsed / _animationDuration));
        co_await wait::NextFrame();
    }
    Owner()->SetLocalScale({0, 0, 0});
}

Routine NPOOfferItemUI::ScaleDownAndHide() {
    co_await ScaleDown();
    if (_isLast) {
        _popup->Hide();
        co_return;
    }
    co_await MoveOthers();
    Owner()->SetAsLastSibling();
    Owner()->SetActive(false);
}

Routine NPOOfferItemUI::ScaleDownAndMove() {
    const Vec3 scale = Owner()->LocalScale();
    co_await ScaleDown();
    co_await MoveOthers();
    Owner()->SetAsLastSibling();
    Owner()->SetLocalScale(scale);
}

Routine NPOOfferItemUI::MoveOthers() {
    const Ref<SceneObject> list = Owner()->Parent();
    const auto layout = list->GetComponent<LayoutGroup>();
    const auto room = list->GetComponent<LayoutElement>();  // keeps the window's size meanwhile
    if (room) room->SetSize(LayoutAxis::Vertical, {.Preferred = RectTransform::Of(*list)->Height()});
    if (layout) layout->SetEnabled(false);
    std::vector<Vec3> places;
    for (const auto& child : list->Children()) places.push_back(child->LocalPosition());
    if (places.size() > 1) {
        if (const auto next = list->Child(1)->GetComponent<NPOOfferItemUI>()) next->Unlock(true);
    }
    const float length = _animationDuration / 1.3f;
    for (float elapsed = 0; elapsed < length; elapsed += float(Clock::DeltaTime())) {
        const float t = std::clamp(_positionLerpCurve.Evaluate(elapsed / length), 0.0f, 1.0f);
        for (int i = 1; i < std::min(list->ChildCount(), int(places.size())); ++i)
            list->Child(i)->SetLocalPosition(Lerp(places[i], places[i - 1], t));
        co_await wait::NextFrame();
    }
    if (layout) layout->SetEnabled(true);
    if (room) room->SetSize(LayoutAxis::Vertical, {});
}

void NPOPopupUI::Show() {
    Owner()->SetActive(true);
    ShowLoading(false);
    _npo = std::dynamic_pointer_cast<NPO>(_feature);
    _titleText->SetText(_npo->Visual.Title);
    const int count = _npo->TotalChainSteps();
    for (int i = 0; i < count; ++i) {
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

void NPOPopupUI::PurchaseClicked(const std::shared_ptr<IFeature>& offer) {
    if (offer->Id != _npo->Features.at(_npo->CurrentStep)->Id) return;
    _npo->SelectedFeature = offer;
    ShowLoading(true);
    Purchase();
}

void NPOPopupUI::OnStatusChanged(const std::string& status) {
    FeaturePopup::OnStatusChanged(status);
    const bool isBought = status == FeatureSetStatus::SubFeaturePurchaseSuccess;
    if (isBought || status == FeatureSetStatus::SubFeaturePurchaseFailed) ShowLoading(false);
    if (!isBought) return;
    const auto bought = std::ranges::find_if(
        _offersNPO, [&](const auto& item) { return item->Offer() == _npo->SelectedFeature; });
    if (bought == _offersNPO.end()) return;
    if (_npo->IsEndless)
        (*bought)->MoveToBottom();
    else
        (*bought)->Hide();
}

}  // namespace ombrik::Tesker
