/*
 * Builds the shop window from the loaded shop and reports to analytics what the player opens, sees
 * and clicks. Once the package has started, `GameShopUI::Init` creates a view for each section and
 * the section creates one for each product, while a `ShopViewContext` handed down that path
 * carries what they share. A purchase begins in `ButtonProductUI`, but its end is handled in
 * `GameShopUI`, through the events of `AnalyticsManager`.
 */
#include "liveops/sample/GameShopUI.h"

#include <fmt/format.h>

#include "liveops/package/TeskerLive.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/shop/ShopManager.h"
#include "liveops/tracking/OfferEvents.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "sdk_bridge/AnalyticsManager.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker::Shop {

DESCRIBE(GameShopUI, _sectionsContainer, _loadingScreen, _shopObject, _sectionPrefab, _shopNameText,
         _closeButton, _scrollView, _sprites)
DESCRIBE(ShopSectionUI, _titleText, _productsContainer, _singleProductPrefab, _bundleProductPrefab)
DESCRIBE(ButtonProductUI, _button, _store, _ads, _softCurrency, _storeText, _adsText, _softCurrencyText)
DESCRIBE(ProductUI, _productNameText, _badgeText, _buttonProductUI)
DESCRIBE(ProductSingleUI, _rewardNameText, _rewardAmountText, _rewardImage)
DESCRIBE(ProductRewardUI, _amountText, _icon)
DESCRIBE(ProductBundleUI, _rewardsContainer, _rewardPrefab)

void GameShopUI::OnCreated() {
    _closeButton->Clicked.Add(this, &GameShopUI::CloseShop);
    // Success and failure end the wait in the same way: either event lifts the loading screen that
    // the buy button put up and drops the IAP parameters from analytics.
    const auto endPurchase = [this](const auto&) {
        HideLoadingScreen();
        AnalyticsTracker::RemoveIAPContextParameters();
    };
    AnalyticsManager::Events().OnPurchaseRewarded.Add(this, endPurchase);
    AnalyticsManager::Events().OnPurchaseFailed.Add(this, endPurchase);
    // With the shop turned off in the settings nothing is subscribed, so the start of the package
    // builds no sections.
    if (TeskerLiveSettings::Load()->IsShopEnabled)
        _initialized = TeskerLive::SubscribeOnInitFinishedEvent([this] { Init(); });
}

GameShop& GameShopUI::Shop() const { return TeskerLive::ShopManager()->GameShop(); }

void GameShopUI::Init() {
    HideLoadingScreen();
    // Views left from an earlier run go first. The loop relies on `DestroyNow` taking the child
    // out at once; with a deferred removal the count would never reach zero.
    while (_sectionsContainer->ChildCount() > 0)
        DestroyNow(_sectionsContainer->Child(_sectionsContainer->ChildCount() - 1));
    if (Shop().Sections.empty()) return Log::Error("No shop sections found");
    _shopNameText->SetText(Shop().Name);
    // Each product view keeps a copy of this context, so the window and the shop it points to must
    // live as long as the views use them.
    const ShopViewContext context{[this] { ShowLoadingScreen(); }, &Shop(), _scrollView, _sprites};
    for (const auto& section : Shop().Sections)
        Instantiate(_sectionPrefab, _sectionsContainer)->Init(section, context);
}

void GameShopUI::OpenShop(const std::string& sourceId, const std::string& sourceName) {
    // The source is set before the tracking call, which is given the same shop and can then report
    // it.
    Shop().SetSource(sourceId, sourceName);
    AnalyticsTracker::TrackShopOpened(Shop());
    HideLoadingScreen();
    _shopObject->SetActive(true);
}

void GameShopUI::CloseShop() {
    AnalyticsTracker::TrackShopClosed(Shop());
    _shopObject->SetActive(false);
}

void GameShopUI::ShowLoadingScreen() { _loadingScreen->SetActive(true); }
void GameShopUI::HideLoadingScreen() { _loadingScreen->SetActive(false); }

void ShopSectionUI::Init(const ShopSections& section, const ShopViewContext& context) {
    _titleText->SetText(section.Name);
    for (const auto& product : section.Products) {
        // Null entries get no view, so `_products` can be shorter than the section's list.
        if (!product) continue;
        // Any size other than `SMALL` takes the bundle prefab.
        const bool isSingle = product->Size == Product::Size::SMALL;
        const auto view =
            Instantiate(isSingle ? _singleProductPrefab : _bundleProductPrefab, _productsContainer);
        view->Init(product, context);
        _products.push_back(view);
    }
}

void ShopSectionUI::OnEnabled() {
    for (const auto& product : _products) product->RefreshStatus();
}

void ButtonProductUI::Init(const std::shared_ptr<Product>& product, const ShopViewContext& context) {
    // In lower case "IAP" and "iap" pick the same branch. A type outside the three leaves all
    // three price objects hidden.
    const std::string type = ToLower(product->Price.Type);
    _store->SetActive(type == "iap");
    _ads->SetActive(type == "ads");
    _softCurrency->SetActive(type == "soft");
    _adsText->SetText("Watch Ad");
    _softCurrencyText->SetText("SOFT");
    if (type != "iap") return;
    const std::string productId = product->Price.GetProductIAPId();
    _storeText->SetText(Grindle::GetLocalizedProductPrice(productId));
    // The click comes long after this call, so the handler holds the product, the context and the
    // id by value. The loading screen goes up before the purchase starts, so that even a quick
    // result finds it there to remove.
    _button->Clicked.Add(this, [product, context, productId] {
        AnalyticsTracker::TrackShopProductClicked(*context.Shop, *product);
        context.ShowLoadingScreen();
        Grindle::Purchase(Bundle(productId));
    });
}

void ProductUI::Init(const std::shared_ptr<Product>& product, const ShopViewContext& context) {
    // Both are stored first, because `OnEnabled` at the end and the handlers added below read
    // them.
    _product = product;
    _context = context;
    _productNameText->SetText(product->Name);
    _buttonProductUI->Init(product, context);
    // Only the first tag is shown. Without one the badge's parent object is hidden, and not just
    // the text.
    const std::string tag = product->Tags.empty() ? "" : product->Tags.front();
    _badgeText->Owner()->Parent()->SetActive(!tag.empty());
    _badgeText->SetText(tag);
    context.ScrollView->ValueChanged.Add(this, [this](Vec2) { ReportShown(); });
    product->StatusChanged.Add(this, [this](auto, auto) { RefreshStatus(); });  // it may be sold out
    // If the view was enabled on creation, `_context` was still empty and `OnEnabled` did nothing,
    // so it is called again by hand.
    OnEnabled();
}

void ProductUI::RefreshStatus() { Owner()->SetActive(_product->CanUse()); }

void ProductUI::OnEnabled() {
    if (_context.ScrollView && IsActiveAndEnabled()) StartRoutine(ReportAfterLayout());
}

Routine ProductUI::ReportAfterLayout() {
    // A new or re-enabled view may not have its place from the layout yet, so its rectangle is
    // measured at the end of the frame.
    co_await wait::EndOfFrame();
    ReportShown();
}

void ProductUI::ReportShown() {
    // Scrolling calls this over and over; the flag limits it to one report until the view is
    // disabled.
    if (_isVisible || !IsActiveAndEnabled()) return;
    const Rect own = RectTransform::Of(*Owner())->WorldRect();
    const Rect view = RectTransform::Of(*_context.ScrollView->Owner())->WorldRect();
    // A partial overlap is enough: a product spanning 100 to 300 counts in a view spanning 200 to
    // 800.
    _isVisible = own.Overlaps(view);
    if (_isVisible) AnalyticsTracker::TrackShopProductShown(*_context.Shop, *_product);
}

void ProductSingleUI::Init(const std::shared_ptr<Product>& product, const ShopViewContext& context) {
    ProductUI::Init(product, context);
    // A single product needs at least one reward item, and further ones aren't shown.
    const RewardItem& item = product->Reward.Items.at(0);
    _rewardImage->SetSprite(context.Sprites->GetSpriteById(item.Name));
    _rewardNameText->SetText(item.Name);
    _rewardAmountText->SetText(fmt::format("x{}", item.Quantity));
}

void ProductRewardUI::Init(const RewardItem& item, const Ref<SpriteDictionarySO>& sprites) {
    _amountText->SetText(fmt::format("x{}", item.Quantity));
    _icon->SetSprite(sprites->GetSpriteById(item.Name));
}

void ProductBundleUI::Init(const std::shared_ptr<Product>& product, const ShopViewContext& context) {
    ProductUI::Init(product, context);
    // Each entry gets its own view, so an item listed twice appears twice.
    for (const auto& item : product->Reward.Items)
        Instantiate(_rewardPrefab, _rewardsContainer)->Init(item, context.Sprites);
}

}  // namespace ombrik::Tesker::Shop
