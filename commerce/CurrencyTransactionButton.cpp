/*
 * Charges a fixed price in one currency when pressed and reports the outcome. Initialize creates
 * the transaction and follows whether it can be paid, which sets the look of the price. OnClick
 * runs the transaction, and Complete tells the listeners before it runs the purchase callback or
 * lets the transaction respond to the lack of funds. Until Initialize has been called, a press
 * does nothing.
 */
#include "commerce/CurrencyTransactionButton.h"

#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(CurrencyTransactionButton, _currency, _transactionLocation, (_costText, Optional),
         (_button, Optional), _notPurchasableStateGameObject, _notPurchasableStateColor,
         _purchasableStateColor)

void CurrencyTransactionButton::OnCreated() {
    if (_button) _button->Clicked.Add(this, &CurrencyTransactionButton::OnClick);
}

void CurrencyTransactionButton::Initialize(int cost, std::function<void()> onPurchase) {
    _cost = cost;
    _onPurchase = std::move(onPurchase);
    _transaction = std::make_shared<CurrencyTransaction>(GetWallet()->Get(_currency), cost);
    if (_costText) _costText->SetText(std::to_string(cost));
    // Assigning a new connection ends the one from an earlier Initialize, so an old price can't
    // change the look any more. It also ends with the button, which the callback needs.
    _availability = _transaction->PurchasableChecker()->Register(
        [this](bool isPurchasable) { SetNotPurchasableState(!isPurchasable); });
}

void CurrencyTransactionButton::OnClick() {
    if (!_transaction) return;  // not initialised
    // Nothing has to be paid, so the transaction is left out and the press counts as paid.
    if (_cost <= 0) return Complete(true);
    // The answer may arrive after the button has gone.
    _transaction->ExecuteTransaction(
        [self = Ref(this)](bool paid) {
            if (self) self->Complete(paid);
        },
        _transactionLocation);
}

void CurrencyTransactionButton::Complete(bool paid) {
    const auto onPurchase = _onPurchase;  // a copy, since listeners may initialise the button again
    // Also fetched before the event: a listener that sets a new price replaces _transaction, but
    // the refusal belongs to the one that was just tried.
    const auto price = std::dynamic_pointer_cast<INotPurchasableCallback>(_transaction);
    TransactionCompleted.Raise(paid);
    if (!paid)
        price->OnNotPurchasable();
    else if (onPurchase)
        onPurchase();
}

void CurrencyTransactionButton::Disable() { Owner()->SetActive(false); }

void CurrencyTransactionButton::UpdateGraphics() {
    // A balance equal to the cost is enough: 50 pays for 50, while 49 shows the price as out of
    // reach.
    SetNotPurchasableState(GetWallet()->GetAmount(_currency) < _cost);
}

void CurrencyTransactionButton::SetNotPurchasableState(bool isNotPurchasable) {
    if (_costText) _costText->SetColor(isNotPurchasable ? _notPurchasableStateColor : _purchasableStateColor);
    _notPurchasableStateGameObject->SetActive(isNotPurchasable);
}

}  // namespace ombrik
