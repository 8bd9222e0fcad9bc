#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "liveops/offers/IFeature.h"
#include "liveops/offers/IFeaturePopup.h"
#include "platform/scene/Component.h"

namespace ombrik {
class Button;
class Image;
class Sprite;
class Text;
}  // namespace ombrik

namespace ombrik::Tesker {

class Countdown;
class NPO;

// Base of the package's sample popups. An object is used for one display, and `Hide` ends it.
class FeaturePopup : public Component, public IFeaturePopup {
    DESCRIBED_CLASS(FeaturePopup, Component)

public:
    void Initialize(const std::shared_ptr<IFeature>& feature) override;
    void Hide() override;
    virtual void Purchase();
    virtual void OnStatusChanged(const std::string& status);

    void OnDisabled() override;  // sets the offer's status "Closed"

protected:
    void ShowLoading(bool isLoading) const;

    std::shared_ptr<IFeature> _feature;
    Ref<SceneObject> _loadingScreen;  // may be null
    Ref<Button> _closeButton;

private:
    ScopedConnection _statuses;
};

// A button for any kind of price.
class OfferPurchaseBtnUI : public Component {
    DESCRIBED_CLASS(OfferPurchaseBtnUI, Component)

public:
    // Replaces an earlier price and callback.
    void Setup(const std::shared_ptr<IPrice>& price, std::function<void()> onClick);
    void RemoveAllListeners();

private:
    Ref<Text> _priceText, _virtualCurrencyText;
    Ref<Button> _button;
    Ref<SceneObject> _store, _virtualCurrency, _rewardedVideo;
};

// An icon and an amount.
class RewardItemUI : public Component {
    DESCRIBED_CLASS(RewardItemUI, Component)

public:
    void Setup(const std::string& amount, const Ref<Sprite>& icon);

private:
    Ref<Text> _amountText;
    Ref<Image> _icon;
};

// Shows an entry of a reward.
class OfferPopupItemUI : public RewardItemUI {
    DESCRIBED_CLASS(OfferPopupItemUI, RewardItemUI)

public:
    void Init(const ItemToQuantity& entry);
};

// A single offer.
class OfferPopupUI : public FeaturePopup {
    DESCRIBED_CLASS(OfferPopupUI, FeaturePopup)

public:
    void Show() override;
    void Purchase() override;
    void OnStatusChanged(const std::string& status) override;

private:
    Ref<Text> _titleText, _discountText, _multiplierText;
    Ref<Countdown> _countdown;
    Ref<Image> _illustration;
    Ref<SceneObject> _rewardsContainer, _multiplier, _discount;
    Ref<OfferPurchaseBtnUI> _purchaseButton;
    Ref<OfferPopupItemUI> _itemPrefab;
};

// A price and its rewards: for one offer of a set, or for all of them.
class TWOPOItemUI : public Component {
    DESCRIBED_CLASS(TWOPOItemUI, Component)

public:
    void Init(const std::string& id, const std::string& title, const std::shared_ptr<IPrice>& price,
              const std::vector<ItemToQuantity>& items, std::function<void()> onClick);

    std::string OfferId;

private:
    Ref<OfferPopupItemUI> _itemPrefab;
    Ref<SceneObject> _itemsContainer;
    Ref<Text> _titleText;
    Ref<OfferPurchaseBtnUI> _purchaseButton;
};
class BuyAllPOItemUI : public TWOPOItemUI {
    DESCRIBED_CLASS(BuyAllPOItemUI, TWOPOItemUI)
};

// Two or three offers beside each other.
class TwoThreePOPopupUI : public FeaturePopup {
    DESCRIBED_CLASS(TwoThreePOPopupUI, FeaturePopup)

public:
    void Show() override;
    void OnStatusChanged(const std::string& status) override;

private:
    void Select(const std::shared_ptr<IFeature>& offer);

    Ref<TWOPOItemUI> _offerItemPrefab;
    Ref<BuyAllPOItemUI> _buyAllItemPrefab;
    Ref<SceneObject> _itemsContainer;
    std::shared_ptr<NPO> _npo;
};

}  // namespace ombrik::Tesker
