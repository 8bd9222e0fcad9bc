/*
 * Runs a button that sells a transaction: it shows the price, follows whether the player can pay,
 * and turns a press into a purchase, a question or an offer to get more. Initialize stores the
 * transaction and a fresh `_onComplete` event; Register lets the checker drive
 * OnPurchasableChanged while the button is enabled. A press goes from Purchase through AsksFirst
 * to Press, which ends in a purchase, a popup or a refusal. A running purchase keeps its event
 * alive, so the result arrives even if the button has been destroyed or sells something else by
 * then.
 */
#include "commerce/prices/PurchaseButton.h"

#include "commerce/offers/FirstOpUp.h"
#include "commerce/prices/ConfirmationPurchasePopUp.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "commerce/prices/GetMoreService.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "items/NumberExtension.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ConfirmationPopUpRemoteConfig, (Enabled, "enabled"))
DESCRIBE(PurchaseButton, (_settings, Optional), _button, (_purchaseableAnimator, Optional),
         (_priceText, Optional), (_headerText, Optional), (_amountText, Optional), (_freeRoot, Optional),
         (_purchasableRoot, Optional), (_notPurchasableRoot, Optional), (_icon, Optional),
         (_bought, Optional), (_refused, Optional), _isFake, _allowGetMorePopups, TransactionLocation,
         _transactionAnalyticsTrigger, ConfirmationOverlayCurrency, _shouldUpdatePriceColor,
         _priceColorPurchasable, _priceColorNotPurchasable, onPurchaseChanged, _formatting,
         _showConfirmationPopUp, _showGetMorePopUp, _skipConfirmationPopup)

namespace {

constexpr Color White{1, 1, 1, 1}, Red{1, 0, 0, 1};

}  // namespace

// The other overloads end here. A null transaction leaves the previous price in place, and so does
// `_ignorePriceUpdates`.
void PurchaseButton::Initialize(std::shared_ptr<ITransaction> transaction, OnComplete onTransactionSucceed) {
    if (!transaction) {
        Log::Error("Transaction is null on " + Name(), this);
        return;
    }
    if (_ignorePriceUpdates) return;
    _availability = {};
    _checker = nullptr;
    if (_transaction) _transaction->DisposeChecker();
    // IsFree still judges the previous transaction here, so this has to come before the new one is
    // stored. It matters when a free or ad offer turns into a gem price under the player's finger:
    // the next tap may have been meant for the free one.
    if (IsFree()) AskBeforeNextPurchase();
    _transaction = std::move(transaction);
    ReportShown(TransactionAnalyticsTrigger::Shown);
    // A new event rather than a cleared one: a purchase still waiting for the store holds the old
    // event and reports to the listeners it was made for.
    _onComplete = std::make_shared<Event<bool>>();
    if (onTransactionSucceed) _onComplete->Add(std::move(onTransactionSucceed));
    // An inactive button registers in OnEnabled instead.
    if (IsActiveAndEnabled()) Register();
}

void PurchaseButton::Initialize(std::shared_ptr<ITransaction> transaction, OnComplete onTransactionSucceed,
                                ombrik::TransactionLocation location) {
    // Set before the inner call, which may already report the location. Of the two reports,
    // ReportShown lets through the one that matches `_transactionAnalyticsTrigger`.
    TransactionLocation = location;
    Initialize(std::move(transaction), std::move(onTransactionSucceed));
    ReportShown(TransactionAnalyticsTrigger::Initialize);
}

void PurchaseButton::Initialize(Ref<TransactionSO> settings, OnComplete onTransactionSucceed) {
    // The position is asked for when the payment succeeds, because the button may have moved by
    // then. `last` serves if it has been destroyed.
    Bind(settings, std::move(onTransactionSucceed),
         [self = Ref(this), last = ScreenPosition()] { return self ? self->ScreenPosition() : last; });
}

void PurchaseButton::Initialize(Ref<TransactionSO> settings, bool skipConfirmationPopup, int parentPopUpId,
                                OnComplete onTransactionSucceed, Vec2 position,
                                ombrik::TransactionLocation location) {
    _skipConfirmationPopup = skipConfirmationPopup;
    _parentPopUpId = parentPopUpId;
    TransactionLocation = location;
    Bind(settings, std::move(onTransactionSucceed), [position] { return position; });
    ReportShown(TransactionAnalyticsTrigger::Initialize);
}

void PurchaseButton::Bind(Ref<TransactionSO> settings, OnComplete onTransactionSucceed,
                          std::function<Vec2()> position) {
    if (!settings) return;
    _settings = settings;
    // This button may have been destroyed when the store answers, but the purchase has to be granted all the same.
    Initialize(settings->Transaction, [=, self = Ref(this), early = TransactionLocation](bool paid) {
        const auto location = self ? self->TransactionLocation : early;
        // The goods are given before the caller's callback runs, so a popup that closes itself
        // there does so after the grant.
        if (paid) settings->Give(position(), location);
        if (onTransactionSucceed) Guarded(settings->Path(), [&] { onTransactionSucceed(paid); });
    });
}

// Null if nobody listens. The returned function shares the event of this moment, so a later
// Initialize doesn't redirect it.
OnComplete PurchaseButton::GetCurrentOnComplete() const {
    if (_onComplete->IsEmpty()) return nullptr;
    return [onComplete = _onComplete](bool paid) { onComplete->Raise(paid); };
}

void PurchaseButton::OnCreated() {
    _button->Clicked.Add(this, &PurchaseButton::Purchase);
    if (!_transaction) Initialize(_settings);  // otherwise its parent, created first, has set a price
}

void PurchaseButton::OnEnabled() {
    if (!_transaction) return;
    Register();
    ReportShown(TransactionAnalyticsTrigger::Shown);
}

void PurchaseButton::OnDisabled() {
    _availability = {};
    _asksFirst = false;
}

void PurchaseButton::OnDestroyed() {
    _checker = nullptr;
    if (_transaction) _transaction->DisposeChecker();
}

void PurchaseButton::Register() {
    _checker = _transaction->PurchasableChecker();
    // The block from ForceBlockPurchase is applied to each update of the checker, so a change in
    // the balance can't lift it. The registration is kept in `_availability`; OnDisabled and
    // Initialize end it by clearing that.
    _availability = _checker->Register(
        [this](bool isPurchasable) { OnPurchasableChanged(isPurchasable && !_isPurchaseBlocked); });
}

void PurchaseButton::ReportShown(TransactionAnalyticsTrigger trigger) const {
    if (_transaction && trigger == _transactionAnalyticsTrigger && Owner()->IsActiveInHierarchy())
        _transaction->TransactionShown(TransactionLocation);
}

// Passes the button's own trigger, so the filter in ReportShown accepts it and the new location is
// reported even if an earlier one has been.
void PurchaseButton::OverrideTransactionLocation(ombrik::TransactionLocation location) {
    TransactionLocation = location;
    ReportShown(_transactionAnalyticsTrigger);
}

void PurchaseButton::SetHeaderText(const std::string& text) {
    _header = text;
    if (_headerText) _headerText->SetText(text);
}

void PurchaseButton::SetFormatting(const std::string& formatting) {
    _formatting = formatting;
    SetPriceText();
}

void PurchaseButton::ForceBlockPurchase(bool isBlocked) {
    _isPurchaseBlocked = isBlocked;
    // Once the block is lifted, the checker decides; without one the button counts as purchasable.
    OnPurchasableChanged(!isBlocked && (!_checker || _checker->IsPurchasable()));
}

void PurchaseButton::ShowPopUps(bool confirmation, bool getMore) {
    _showConfirmationPopUp = confirmation;
    _showGetMorePopUp = getMore;
}

Vec2 PurchaseButton::ScreenPosition() const { return Vec2::Of(Owner()->Position()); }

void PurchaseButton::OnPurchasableChanged(bool isPurchasable) {
    if (_ignorePriceUpdates) return;
    if (_purchaseableAnimator) _purchaseableAnimator->SetEnabled(isPurchasable);
    // Without a `_freeRoot` a free offer is shown like any other price, in `_purchasableRoot`.
    const bool isFree = _freeRoot && std::dynamic_pointer_cast<FreeTransaction>(_transaction);
    SetShown(_purchasableRoot, isPurchasable && !isFree);
    SetShown(_freeRoot, isFree);
    SetShown(_notPurchasableRoot, !isPurchasable);
    if (_priceText && _shouldUpdatePriceColor)
        _priceText->SetColor(isPurchasable ? _priceColorPurchasable : _priceColorNotPurchasable);
    SetPriceText();
    onPurchaseChanged.Raise(isPurchasable);
}

void PurchaseButton::SetPriceText() {
    if (_shouldUpdatePriceColor)
        ShowPrice(_priceColorPurchasable, _priceColorNotPurchasable);
    else
        ShowPrice(White, Red);
}

void PurchaseButton::ShowPrice(Color purchasable, Color notPurchasable) {
    if (!_transaction || !_priceText) return;
    const std::string price = _transaction->GetPriceText(purchasable, notPurchasable);
    _priceText->SetText(_formatting.empty() ? price : Format(_formatting, price));
}

void PurchaseButton::RaiseOnComplete(bool paid) const {
    PlaySound(paid);
    _onComplete->Raise(paid);
}

void PurchaseButton::PlaySound(bool paid) const {
    if (const auto& sound = paid ? _bought : _refused) sound->Play();
}

// Reports a paid purchase without running the transaction. On a button bound to a TransactionSO,
// the callback from Bind then gives the goods.
void PurchaseButton::ExecuteFreePurchase() {
    OnPurchaseStarted.Raise();
    RaiseOnComplete(true);
}

void PurchaseButton::ExecutePurchase() {
    // Listeners of the purchase may initialise the button again, so the callbacks of this press are kept.
    const auto onComplete = _onComplete;
    const auto transaction = _transaction;
    OnPurchaseStarted.Raise();
    // CanBeGranted is asked before the price is charged, and just for settings that belong to the
    // transaction of this press, since a listener of OnPurchaseStarted may have bound others.
    const bool sellsSettings = _settings && _settings->Transaction == transaction;
    if (_isFake)
        onComplete->Raise(true);
    else if (sellsSettings && !_settings->CanBeGranted())
        onComplete->Raise(false);
    else
        transaction->ExecuteTransaction(
            [onComplete, self = Ref(this)](bool paid) {
                // The sound needs the button, the callbacks don't.
                if (self) self->PlaySound(paid);
                onComplete->Raise(paid);
            },
            TransactionLocation);
}

bool PurchaseButton::IsFree() const {
    return Unwrap<FreeTransaction>(_transaction) || Unwrap<AdTransaction>(_transaction);
}

bool PurchaseButton::CostsGems() const {
    const auto price = AsGemPrice(_transaction);
    // A gem price of 0 doesn't count, so AsksFirst lets it through without a question.
    return price && price->Amount() > 0;
}

bool PurchaseButton::AsksFirst() {
    // The result is true if the question has used up the press. If the price can't be paid,
    // nothing is asked, and Press goes on to the offers to get more.
    if (!_asksFirst || !IsPurchasable() || !CostsGems()) return false;
    Popup::New<ConfirmationPopup>()
        .OnOpen([self = Ref(this), price = _transaction](ConfirmationPopup& popup) {
            const auto buy = [self, price, popup = Ref(&popup)] {
                popup->Close();
                if (!self || self->_transaction != price) return;  // the price has changed meanwhile
                // After a cancel the flag stays set, so the next press asks again.
                self->_asksFirst = false;
                // The balance may have dropped while the question was open.
                if (self->IsPurchasable()) self->ExecutePurchase();
            };
            popup.Init(
                Format(Localization::GetTranslation("l_this_costs"), price->GetPriceText(White, White)),
                {Localization::GetTranslation("l_confirm"), buy},
                {Localization::GetTranslation("l_cancel"), nullptr});
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
    return true;
}

void PurchaseButton::Purchase() {
    if (!AsksFirst()) Press();
}

void PurchaseButton::Press() {
    const auto menu = GetOpenMainMenu();
    // In the shop tab PurchaseV2 can put a confirmation before the purchase. Elsewhere Press buys
    // at once or refuses.
    if (menu && menu->CurrentTab() == TabId::IAPShop) {
        PurchaseV2();
        return;
    }
    if (IsPurchasable()) {
        ExecutePurchase();
        return;
    }
    if (_allowGetMorePopups) OfferMore();
    RaiseOnComplete(false);
}

void PurchaseButton::PurchaseV2() {
    // Both the remote config and the button must want the confirmation. `_skipConfirmationPopup`
    // matters only if the price can be paid.
    const bool asks =
        GetRemoteConfiguration<ConfirmationPopUpRemoteConfig>()->Enabled && _showConfirmationPopUp;
    if (IsPurchasable()) {
        if (asks && !_skipConfirmationPopup)
            ShowConfirmation();
        else
            ExecutePurchase();
        return;
    }
    // Needs `_settings`, because without them the confirmation could buy only through a callback
    // that does nothing while the price can't be paid.
    if (CanOfferMore() && asks && _settings)
        ShowConfirmation();
    else if (OffersGems())
        ShowGetMoreGems(TransactionLocation);
    else
        OfferMore();
    RaiseOnComplete(false);
}

bool PurchaseButton::CanOfferMore() const {
    return std::dynamic_pointer_cast<INotPurchasableCallback>(_transaction) && !_isPurchaseBlocked;
}

bool PurchaseButton::OffersGems() const { return CanOfferMore() && _showGetMorePopUp; }

void PurchaseButton::OfferMore() const {
    if (_isPurchaseBlocked) return;
    // Whoever lacks gems is led to the shop. While that is locked, a popup sells them.
    if (CostsGems() && GetOpenMainMenu() && !GetMoreService::IsShopUnlocked())
        return ShowGetMoreGems(TransactionLocation);
    // The transaction is asked first, and its checker only if the transaction has no answer of its
    // own.
    if (const auto price = std::dynamic_pointer_cast<INotPurchasableCallback>(_transaction))
        price->OnNotPurchasable();
    else if (const auto checker = std::dynamic_pointer_cast<INotPurchasableCallback>(_checker))
        checker->OnNotPurchasable();
}

void PurchaseButton::ShowConfirmation() {
    const auto overlay = std::make_shared<ConfirmationPurchaseOverlayViewData>();
    overlay->Title = _header;
    if (_amountText) overlay->Amount = _amountText->GetText();
    if (_priceText) overlay->Price = _priceText->GetText();
    if (_icon) overlay->Icon = _icon->Sprite();
    overlay->PurchaseTransaction = _settings;
    // A range of goods is shown by its upper end: 5 to 10 appears as 10.
    if (_goods) overlay->Show(*_goods->Item, NumberExtension::Format(_goods->GetDropRange().Max));
    // Without settings the popup has no transaction to run, so it calls back here. The price and
    // the means to pay are checked again, as both may have changed while it was open.
    if (!_settings)
        overlay->OnPurchaseButtonClick = [self = Ref(this), price = _transaction] {
            if (self && self->_transaction == price && self->IsPurchasable()) self->ExecutePurchase();
        };
    if (IsPurchasable()) overlay->FirstOpUpController = Owner()->GetComponent<FirstOpUpController>();
    overlay->FlyingCurrencyPosition = ScreenPosition();
    overlay->TransactionLocation = TransactionLocation;
    const auto data = std::make_shared<ConfirmationPurchasePopUpViewData>();
    data->PurchaseTransaction = _settings;
    data->OverlayCurrency = ConfirmationOverlayCurrency;
    data->ConfirmationOverlayData = overlay;
    GetUIService()->ShowPopUp<ConfirmationPurchasePopUp>(data).Forget();
}

void PurchaseButton::ShowGetMoreGems(ombrik::TransactionLocation location,
                                     std::function<void()> onShopOpened) const {
    const auto data = std::make_shared<GetMoreGemsViewData>();
    data->PurchaseTransaction = _settings;
    data->ConfirmationPopUpId = _parentPopUpId;
    data->OnAllPacksButtonClick = [onShopOpened = std::move(onShopOpened)] {
        GetMoreService::GetMoreDiamond();
        if (onShopOpened) onShopOpened();
    };
    data->FlyingCurrencyPosition = ScreenPosition();
    data->TransactionLocation = location;
    // With settings the gem popup reads the price itself. Otherwise it gets the full price here
    // and subtracts the wallet: 300 with 120 owned leaves 180 to buy.
    if (const auto price = std::dynamic_pointer_cast<CurrencyTransaction>(_transaction); price && !_settings)
        data->Amount = price->Amount();
    GetUIService()->ShowPopUp<GetMoreGemsPopUp>(data).Forget();
}

}  // namespace ombrik
