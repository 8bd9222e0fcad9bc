#pragma once

#include <string>

#include "common/IRemoteConfig.h"
#include "items/prices/TransactionSO.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class AudioSource;
class Button;
class Image;
class Text;

// Whether a purchase asks for a confirmation first.
class ConfirmationPopUpRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ConfirmationPopUpRemoteConfig, IRemoteConfig)

public:
    bool Enabled = false;
};

// When analytics are told that an offer was seen: whenever it is shown, or only by an Initialize with a location.
DESCRIBED_ENUM(TransactionAnalyticsTrigger, Shown, Initialize)

// Shows a price and lets the player pay it. If he can't, a press offers what is missing.
//
//     "PurchaseButton": {"settings": "shop/CoinPacks/Small"}         buys and gives it, without any code
//     button->Initialize(std::make_shared<CurrencyTransaction>(gems, 10), [=](bool paid) { ... });
//
// After copying a button with settings, call Initialize once the copy is active.
class PurchaseButton : public Component {
    DESCRIBED_CLASS(PurchaseButton, Component)

public:
    // The callback replaces all earlier ones. For prices in currencies it is called during the press, so that
    // payment and goods come in the same call.
    void Initialize(std::shared_ptr<ITransaction> transaction, OnComplete onTransactionSucceed);
    void Initialize(std::shared_ptr<ITransaction> transaction, OnComplete onTransactionSucceed,
                    TransactionLocation location);
    // Also gives the settings' result, which flies from the button.
    void Initialize(Ref<TransactionSO> settings, OnComplete onTransactionSucceed = nullptr);
    // For popups about a purchase. `parentPopUpId` is the view that closes after it.
    void Initialize(Ref<TransactionSO> settings, bool skipConfirmationPopup, int parentPopUpId,
                    OnComplete onTransactionSucceed, Vec2 position, TransactionLocation location);

    // The present callback, to be passed on to an Initialize with another price. Null if there is none.
    OnComplete GetCurrentOnComplete() const;
    Connection RegisterOnComplete(OnComplete callback) { return _onComplete->Add(std::move(callback)); }
    void OverrideTransactionLocation(TransactionLocation location);
    void SetHeaderText(const std::string& text);
    // "{0}" stands for the price.
    void SetFormatting(const std::string& formatting);
    void SetIgnorePriceUpdates(bool ignore) { _ignorePriceUpdates = ignore; }  // keeps showing the old price
    void ForceBlockPurchase(bool isBlocked);
    // Call it where a free button stood a moment ago: while this one stays in sight, its next press asks before it takes
    // gems. A button whose own price was free does so by itself.
    void AskBeforeNextPurchase() { _asksFirst = true; }
    void ShowPopUps(bool confirmation, bool getMore);
    void ExecuteFreePurchase();
    // What a price without settings sells. The shop asks before it takes gems for them.
    void SetGoods(std::shared_ptr<ItemDrop> goods) { _goods = std::move(goods); }

    const Ref<TransactionSO>& Settings() const { return _settings; }
    const std::shared_ptr<ITransaction>& Transaction() const { return _transaction; }
    const Ref<ombrik::Button>& Button() const { return _button; }
    bool IsFree() const;  // or for a video
    bool IsPurchasable() const { return _checker && _checker->IsPurchasable() && !_isPurchaseBlocked; }
    Vec2 ScreenPosition() const;

    void Purchase();  // runs on a click
    Event<> OnPurchaseStarted;
    AuthoredEvent<bool> onPurchaseChanged;  // with whether the player can pay

    ombrik::TransactionLocation TransactionLocation{};
    ombrik::TransactionLocation ConfirmationOverlayCurrency = ombrik::TransactionLocation::IAPGemsPack;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

protected:
    virtual void Press();  // pays, or offers what is missing
    virtual void ExecutePurchase();
    virtual void SetPriceText();
    void ShowPrice(Color purchasable, Color notPurchasable);
    virtual void OnPurchasableChanged(bool isPurchasable);
    void RaiseOnComplete(bool paid) const;
    // Whether a player who can't pay is offered gems by a popup of its own. Otherwise OfferMore helps him.
    bool OffersGems() const;
    void OfferMore() const;
    // `onShopOpened` runs if the player chooses to see all packs instead.
    void ShowGetMoreGems(ombrik::TransactionLocation location,
                         std::function<void()> onShopOpened = nullptr) const;

private:
    void Bind(Ref<TransactionSO> settings, OnComplete onTransactionSucceed, std::function<Vec2()> position);
    void Register();
    bool AsksFirst();   // true if it has opened a question, whose answer buys
    void PurchaseV2();  // a press in the shop
    bool CostsGems() const;
    bool CanOfferMore() const;
    void ReportShown(TransactionAnalyticsTrigger trigger) const;
    void PlaySound(bool paid) const;
    void ShowConfirmation();

    Ref<TransactionSO> _settings;
    Ref<ombrik::Button> _button;
    // All members below may be null.
    Ref<Animator> _purchaseableAnimator;
    Ref<Text> _priceText, _headerText, _amountText;
    Ref<SceneObject> _freeRoot, _purchasableRoot, _notPurchasableRoot;
    Ref<Image> _icon;
    Ref<AudioSource> _bought, _refused;

    bool _isFake = false;
    bool _allowGetMorePopups = true;
    TransactionAnalyticsTrigger _transactionAnalyticsTrigger{};
    bool _shouldUpdatePriceColor = false;
    Color _priceColorPurchasable, _priceColorNotPurchasable;
    std::string _formatting;
    bool _showConfirmationPopUp = false;
    bool _showGetMorePopUp = false;

    std::shared_ptr<ITransaction> _transaction;
    std::shared_ptr<ItemDrop> _goods;  // may be null
    std::shared_ptr<PurchasableChecker> _checker;
    ScopedConnection _availability;                                              // while it is enabled
    std::shared_ptr<Event<bool>> _onComplete = std::make_shared<Event<bool>>();  // kept by a running press
    std::string _header;
    bool _ignorePriceUpdates = false;
    bool _isPurchaseBlocked = false;
    bool _skipConfirmationPopup = false;
    bool _asksFirst = false;
    int _parentPopUpId = -1;
};

}  // namespace ombrik
