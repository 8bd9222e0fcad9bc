#pragma once

#include "liveops/sample/FeaturePopup.h"
#include "platform/data/Geometry.h"

namespace ombrik::Tesker {

class NPOPopupUI;

// A step of a chain. After the purchase it shrinks away, and the steps behind it move up.
class NPOOfferItemUI : public Component {
    DESCRIBED_CLASS(NPOOfferItemUI, Component)

public:
    void SetUpNPOOfferItem(const std::shared_ptr<IFeature>& offer, std::function<void()> onClick,
                           Ref<NPOPopupUI> popup, bool isLast);
    const std::shared_ptr<IFeature>& Offer() const { return _offer; }
    void Unlock(bool isUnlocked);
    void Hide();          // after the last step it also closes the popup
    void MoveToBottom();  // for an endless chain

private:
    Routine ScaleDown();
    Routine ScaleDownAndHide();
    Routine ScaleDownAndMove();
    Routine MoveOthers();

    Curve _scaleCurve = Curve::Linear(0, 1, 1, 0);
    Curve _positionLerpCurve = Curve::Linear(0, 0, 1, 1);
    float _animationDuration = 0.5f;
    Ref<RewardItemUI> _rewardItemPrefab;
    Ref<OfferPurchaseBtnUI> _purchaseButton;
    Ref<SceneObject> _rewardsContainer;
    Ref<SceneObject> _lockedIcon;
    std::shared_ptr<IFeature> _offer;
    Ref<NPOPopupUI> _popup;
    bool _isLast = false;
};

// A chain, beginning with the step to buy next.
class NPOPopupUI : public FeaturePopup {
    DESCRIBED_CLASS(NPOPopupUI, FeaturePopup)

public:
    void Show() override;
    void OnStatusChanged(const std::string& status) override;

private:
    void PurchaseClicked(const std::shared_ptr<IFeature>& offer);

    Ref<NPOOfferItemUI> _offerItemPrefab;
    Ref<SceneObject> _offersContainer;
    Ref<Text> _titleText;
    std::shared_ptr<NPO> _npo;
    std::vector<Ref<NPOOfferItemUI>> _offersNPO;
};

}  // namespace ombrik::Tesker
