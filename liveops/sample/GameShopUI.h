/*
 * Declares the views of the shop, nested from window to section to product to reward, and the
 * context they share. The views below the window are created from prefabs and show nothing useful
 * until their `Init` has run. `ProductUI` holds what both kinds of product have in common, and its
 * subclasses add the rewards.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {
class Button;
class Image;
class ScrollRect;
class Text;
}  // namespace ombrik

namespace ombrik::Tesker {

class SpriteDictionarySO;

namespace Shop {

class GameShop;
class Product;
class ProductUI;
class ShopSectionUI;
struct RewardItem;
struct ShopSections;

// What the views of one shop share.
struct ShopViewContext {
    // Lets a buy button cover the whole shop without knowing the window. It calls into the
    // `GameShopUI` that made the context, so that object must still exist.
    std::function<void()> ShowLoadingScreen;
    GameShop* Shop = nullptr;  // that of the package's present start; the views belong to it too
    Ref<ScrollRect> ScrollView;
    Ref<SpriteDictionarySO> Sprites;
};

class IGameShop {
public:
    virtual ~IGameShop() = default;
    virtual void Init() = 0;
    // The source is reported to analytics.
    virtual void OpenShop(const std::string& sourceId, const std::string& sourceName) = 0;
};
class IShopSection {
public:
    virtual ~IShopSection() = default;
    virtual void Init(const ShopSections& section, const ShopViewContext& context) = 0;
};

// The package's shop. It is created anew at each start of the package.
class GameShopUI : public Component, public IGameShop {
    DESCRIBED_CLASS(GameShopUI, Component)

public:
    void Init() override;
    void OpenShop(const std::string& sourceId, const std::string& sourceName) override;
    void CloseShop();
    void ShowLoadingScreen();
    void HideLoadingScreen();

    void OnCreated() override;

private:
    // Asks the shop manager at each call, so the window keeps no pointer of its own that could go
    // stale.
    GameShop& Shop() const;

    Ref<SceneObject> _sectionsContainer, _loadingScreen, _shopObject;
    Ref<ShopSectionUI> _sectionPrefab;
    Ref<Text> _shopNameText;
    Ref<Button> _closeButton;
    Ref<ScrollRect> _scrollView;
    Ref<SpriteDictionarySO> _sprites;
    // Holds the subscription to the end of the package's start. It stays empty when the shop is
    // turned off in the settings.
    ScopedConnection _initialized;
};

class ShopSectionUI : public Component, public IShopSection {
    DESCRIBED_CLASS(ShopSectionUI, Component)

public:
    void Init(const ShopSections& section, const ShopViewContext& context) override;
    // Checks the products' conditions again, as they may have changed while the section was
    // disabled.
    void OnEnabled() override;

private:
    Ref<Text> _titleText;
    Ref<SceneObject> _productsContainer;
    Ref<ProductUI> _singleProductPrefab, _bundleProductPrefab;
    // `Init` appends to this list and doesn't clear it, so it is meant to be called once per
    // object.
    std::vector<Ref<ProductUI>> _products;
};

class ButtonProductUI : public Component {
    DESCRIBED_CLASS(ButtonProductUI, Component)

public:
    void Init(const std::shared_ptr<Product>& product, const ShopViewContext& context);

private:
    Ref<Button> _button;
    // At most one of these is active, chosen by the type of the price.
    Ref<SceneObject> _store, _ads, _softCurrency;
    Ref<Text> _storeText, _adsText, _softCurrencyText;
};

// A product. It reports to analytics when it becomes visible.
class ProductUI : public Component {
    DESCRIBED_CLASS(ProductUI, Component)

public:
    // Overrides call this version first, since it stores the product and the context used by the
    // other methods.
    virtual void Init(const std::shared_ptr<Product>& product, const ShopViewContext& context);
    void RefreshStatus();  // shows it while its conditions are met

    void OnEnabled() override;
    // After this the product counts as unseen, so showing it again sends a new report.
    void OnDisabled() override { _isVisible = false; }

private:
    Routine ReportAfterLayout();
    void ReportShown();

    Ref<Text> _productNameText, _badgeText;
    Ref<ButtonProductUI> _buttonProductUI;
    std::shared_ptr<Product> _product;
    // Empty until `Init`; `OnEnabled` takes a null `ScrollView` as a sign that it is too early to
    // report.
    ShopViewContext _context;
    // Stays true when the product is scrolled out of view again.
    bool _isVisible = false;
};

class ProductSingleUI : public ProductUI {
    DESCRIBED_CLASS(ProductSingleUI, ProductUI)

public:
    void Init(const std::shared_ptr<Product>& product, const ShopViewContext& context) override;

private:
    Ref<Text> _rewardNameText, _rewardAmountText;
    Ref<Image> _rewardImage;
};

class ProductRewardUI : public Component {
    DESCRIBED_CLASS(ProductRewardUI, Component)

public:
    void Init(const RewardItem& item, const Ref<SpriteDictionarySO>& sprites);

private:
    Ref<Text> _amountText;
    Ref<Image> _icon;
};

class ProductBundleUI : public ProductUI {
    DESCRIBED_CLASS(ProductBundleUI, ProductUI)

public:
    void Init(const std::shared_ptr<Product>& product, const ShopViewContext& context) override;

private:
    Ref<SceneObject> _rewardsContainer;
    Ref<ProductRewardUI> _rewardPrefab;
};

}  // namespace Shop
}  // namespace ombrik::Tesker
