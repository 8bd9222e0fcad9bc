/*
 * Lets a currency's definition be used as if it held the player's amount, by forwarding to the
 * wallet. Reading, animating and pricing go straight to the wallet's Currency object, while adding
 * and consuming go through the wallet's own functions, which also report the transaction.
 */
#include "items/currencies/CurrencySO.h"

#include "items/currencies/CurrencyService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CurrencySO, SpriteIndex, GetMoreOptions, (ID, "textId"))

std::shared_ptr<Currency> CurrencySO::CreateInstance() { return std::make_shared<Currency>(this); }

// Looked up by Id on each call. It throws a NotFoundError if the wallet has no such currency,
// which is also the case before its InitializeAsync has run.
Currency& CurrencySO::Owned() const { return GetWallet()->GetCurrency(Id); }

double CurrencySO::GetBalance() const { return Owned().Amount(); }
double CurrencySO::Amount() const { return Owned().Amount(); }
double CurrencySO::DisplayAmount() const { return Owned().DisplayAmount(); }
double CurrencySO::PreviousAmount() const { return Owned().PreviousAmount(); }
bool CurrencySO::HasBeenCollected() const { return Owned().HasBeenCollected(); }
bool CurrencySO::RanOut() const { return Owned().RanOut(); }
Event<double>& CurrencySO::onAmountChanged() const { return Owned().onAmountChanged; }

// Calling Owned().Add here would change the balance but leave out the analytics report.
void CurrencySO::Add(double amount, TransactionLocation location) const {
    GetWallet()->Add(Id, amount, location);
}
void CurrencySO::Add(double amount, Vec2 position, TransactionLocation location) const {
    GetWallet()->Add(Id, amount, position, location);
}
bool CurrencySO::Consume(double amount, TransactionLocation location, const Json& analyticsProperties) const {
    return GetWallet()->Consume(Id, amount, location, analyticsProperties);
}
// Leaves the balance as it is, but ends the frozen display that PrepareAnimate began.
void CurrencySO::Animate(int burstAmount, Vec2 position) const { Owned().Animate(burstAmount, position); }
void CurrencySO::ResetRanOut() const { Owned().ResetRanOut(); }
std::string CurrencySO::GetPrice(double price, Color purchasable, Color notPurchasable, bool withIcon) const {
    return Owned().GetPrice(price, purchasable, notPurchasable, withIcon);
}

}  // namespace ombrik
