/*
 * Shows offers in popups and starts their purchase. A popup is given its feature by `Initialize`,
 * fills its controls in `Show`, and then follows the feature's status to show the loading screen
 * or close. Clicks only ask the feature to purchase; the outcome comes back as a status. Single
 * offers and sets of offers share the price button and the reward entries.
 */
#include "liveops/sample/FeaturePopup.h"

#include <fmt/format.h>

#include "liveops/conditions/Conditions.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/package/Countdown.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/package/UIOffersConfigSO.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

// The loading screen may be left out of a popup, which is why `ShowLoading` checks for it.
DESCRIBE(FeaturePopup, (_loadingScreen, Optional), _closeButton)
DESCRIBE(OfferPurchaseBtnUI, _priceText, _virtualCurrencyText, _button, _store, _virtualCurrency,
         _rewardedVideo)
DESCRIBE(RewardItemUI, _amountText, _icon)
DESCRIBE(OfferPopupItemUI)
DESCRIBE(OfferPopupUI, _titleText, _discountText, _multiplierText, _countdown, _illustration,
         _rewardsContainer, _multiplier, _discount, _purchaseButton, _itemPrefab)
DESCRIBE(TWOPOItemUI, _itemPrefab, _itemsContainer, _titleText, _purchaseButton)
DESCRIBE(BuyAllPOItemUI)
DESCRIBE(TwoThreePOPopupUI, _offerItemPrefab, _buyAllItemPrefab, _itemsContainer)

void FeaturePopup::Initialize(const std::shared_ptr<IFeature>& feature) {
    _feature = feature;
    _statuses = feature->StatusChanged.Add(
        this, [this](const std::string& status, auto) { OnStatusChanged(status); });
    _closeButton->Clicked.Add(this, [this] { Hide(); });
}

void FeaturePopup::Hide() {
    // Disconnected before the object is destroyed, so that no further status reaches a popup that
    // is closing.
    _statuses = {};
    Destroy(Owner());
}

void FeaturePopup::Purchase() { _feature->Purchase(); }

void FeaturePopup::OnStatusChanged(const std::string& status) {
    // Data that became invalid can't be sold any more, so the popup closes itself.
    if (status == FeatureStatus::InvalidData) Hide();
}

void FeaturePopup::OnDisabled() {
    // The feature is missing if the popup is disabled before `Initialize`.
    if (_feature) _feature->SetStatus(FeatureStatus::Closed);
}

void FeaturePopup::ShowLoading(bool isLoading) const {
    if (_loadingScreen) _loadingScreen->SetActive(isLoading);
}

void OfferPurchaseBtnUI::Setup(const std::shared_ptr<IPrice>& price, std::function<void()> onClick) {
    // A second `Setup` would otherwise leave the former handler in place, and one click would
    // purchase twice.
    RemoveAllListeners();
    if (onClick) _button->Clicked.Add(this, std::move(onClick));
    // Without a price the click handler is already connected, but the labels and symbols stay as
    // they were.
    if (!price) return;
    const auto store = std::dynamic_pointer_cast<RealCurrencyPrice>(price);
    const auto currency = std::dynamic_pointer_cast<VirtualCurrencyPrice>(price);
    const bool isVideo = std::dynamic_pointer_cast<RewardedVideoPrice>(price) != nullptr;
    // Exactly one of the three groups is active. A free price has neither currency nor video, so
    // it uses the store group, whose text is then "FREE".
    _store->SetActive(!currency && !isVideo);
    _virtualCurrency->SetActive(currency != nullptr);
    _rewardedVideo->SetActive(isVideo);
    if (store) _priceText->SetText(Grindle::GetLocalizedProductPrice(store->ProductId));
    if (currency) _virtualCurrencyText->SetText(std::to_string(currency->Amount));
    if (std::dynamic_pointer_cast<FreePrice>(price)) _priceText->SetText("FREE");
}

void OfferPurchaseBtnUI::RemoveAllListeners() { _button->Clicked.RemoveAll(); }

void RewardItemUI::Setup(const std::string& amount, const Ref<Sprite>& icon) {
    _amountText->SetText(amount);
    _icon->SetSprite(icon);
    // Without a sprite the image is hidden instead of being drawn empty; the amount stays visible.
    _icon->Owner()->SetActive(bool(icon));
}

void OfferPopupItemUI::Init(const ItemToQuantity& entry) {
    // An item that the client doesn't know is still listed with its amount, just without an icon.
    const auto item = TeskerLive::FeatureClient()->GetItemById(entry.ItemId);
    Setup(std::to_string(entry.Quantity),
          item ? UIOffersConfigSO::Load()->GetItemImageById(item->Name) : nullptr);
}

void OfferPopupUI::Show() {
    Owner()->SetActive(true);
    ShowLoading(false);
    // `Show` needs `Initialize` first, with a feature that is an `Offer`; the cast's result is
    // used unchecked.
    const auto offer = std::dynamic_pointer_cast<Offer>(_feature);
    const FeatureVisual& visual = offer->Visual;
    _purchaseButton->Setup(offer->Price, [this] { Purchase(); });
    _illustration->SetSprite(UIOffersConfigSO::Load()->GetPopupImageById(visual.OfferImage));
    // A multiplier of 1 changes nothing and is hidden, while 3 is shown as "x3".
    _multiplier->SetActive(offer->Multiplier != 1);
    _multiplierText->SetText(fmt::format("x{}", offer->Multiplier));
    _countdown->Init(visual.ShowCountdown, offer->GetCondition<TimeConditions>());
    // A missing text and an empty one are treated alike: both hide the discount.
    const std::string discount = visual.GetHighlightTextByKey("Discount").value_or("");
    _discount->SetActive(!discount.empty());
    _discountText->SetText(discount);
    _titleText->SetText(visual.Title);
    for (const auto& entry : offer->GetAllFeatureItems())
        Instantiate(_itemPrefab, _rewardsContainer)->Init(entry);
}

void OfferPopupUI::Purchase() {
    // Shown before the purchase begins, because a free one can end during the call. In the other
    // order the loading screen would appear after the status that should hide it.
    ShowLoading(true);
    FeaturePopup::Purchase();
}

void OfferPopupUI::OnStatusChanged(const std::string& status) {
    FeaturePopup::OnStatusChanged(status);
    const bool isRewarded = status == FeatureStatus::PurchaseRewarded;
    // After a failure only the loading screen goes, so that the player can try again; a success
    // also closes the popup.
    if (isRewarded || status == FeatureStatus::PurchaseFailed) ShowLoading(false);
    if (isRewarded) Hide();
}

void TWOPOItemUI::Init(const std::string& id, const std::string& title, const std::shared_ptr<IPrice>& price,
                       const std::vector<ItemToQuantity>& items, std::function<void()> onClick) {
    OfferId = id;
    _titleText->SetText(title);
    _purchaseButton->Setup(price, std::move(onClick));
    for (const auto& entry : items) Instantiate(_itemPrefab, _itemsContainer)->Init(entry);
}

void TwoThreePOPopupUI::Show() {
    Owner()->SetActive(true);
    ShowLoading(false);
    // The feature must be an `NPO` here, since the result is used unchecked.
    _npo = std::dynamic_pointer_cast<NPO>(_feature);
    for (const auto& offer : _npo->Features) {
        // Each button's handler holds its own offer, so a click selects the offer it was made for.
        Instantiate(_offerItemPrefab, _itemsContainer)
            ->Init(offer->Id, offer->Visual.Title, offer->GetPrice(), offer->GetAllFeatureItems(),
                   [this, offer] { Select(offer); });
    }
    // Without a price for the whole set, no entry to buy everything is added.
    if (!_npo->BuyAllPrice) return;
    const auto all = _npo->CombineFeaturesRewards();
    // Carries the id of the set instead of one offer. If the rewards can't be combined, the entry
    // appears with an empty list.
    Instantiate(_buyAllItemPrefab, _itemsContainer)
        ->Init(_npo->Id, "All", _npo->BuyAllPrice, all ? all->Items : std::vector<ItemToQuantity>(),
               [this] { _npo->PurchaseAllFeatures(); });
}

void TwoThreePOPopupUI::Select(const std::shared_ptr<IFeature>& offer) {
    // The selection must be set first, since `Purchase` goes to the set and carries no offer.
    _npo->SelectedFeature = offer;
    Purchase();
}

void TwoThreePOPopupUI::OnStatusChanged(const std::string& status) {
    FeaturePopup::OnStatusChanged(status);
    const bool isBought = status == FeatureSetStatus::SubFeaturePurchaseSuccess;
    // The loading screen follows the status here, not the click, so it serves single offers and
    // the whole set alike.
    if (status == FeatureStatus::PurchaseStarted) ShowLoading(true);
    if (isBought || status == FeatureSetStatus::SubFeaturePurchaseFailed) ShowLoading(false);
    // One bought offer closes the whole popup, while a failed one leaves the others to choose
    // from.
    if (isBought) Hide();
}

}  // namespace ombrik::Tesker
