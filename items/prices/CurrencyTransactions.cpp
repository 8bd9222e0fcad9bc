/*
 * Implements prices in one or several currencies, together with the checkers that follow the
 * player's amounts. A checker subscribes to its currencies when it is built and from then on
 * compares again at each change. Paying ignores the checker and looks at the amounts anew, so an
 * outdated view can't let a price through. Success or failure reaches the caller through the
 * callback, before ExecuteTransaction returns.
 */
#include "items/prices/CurrencyTransactions.h"

#include <array>

#include "commerce/prices/GetMoreService.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "items/prices/Transactions.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(MultiCurrencyRefresher)
DESCRIBE(CurrencyRefresher)
DESCRIBE(CurrencyTransaction, _currency, _amount, _getMoreOptions, PriceWithIcon)
DESCRIBE(MultiCurrencyTransaction, _prices, Separator)

namespace {

std::string PriceText(const CurrencySO& currency, double price, Color purchasable, Color notPurchasable,
                      bool withIcon = true) {
    // The comparison relies on the order of the enumerators: a type placed after consumable gets
    // an error in the log and an empty text.
    if (currency.SubType <= ItemType::consumable)
        return currency.GetPrice(price, purchasable, notPurchasable, withIcon);
    Log::Error(Format("Unknown currency item type: {0}", currency.SubType));
    return {};
}

}  // namespace

MultiCurrencyRefresher::MultiCurrencyRefresher(std::vector<CurrencyPrice> prices)
    : _prices(std::move(prices)) {
    for (const CurrencyPrice& price : _prices) {
        price.Currency->onAmountChanged().Add(this, &MultiCurrencyRefresher::Refresh);
    }
    // The flag starts as false, so this sets the first state; nobody can have registered yet.
    SetPurchasable(CurrencyPrice::Missing(_prices).empty());
}

void MultiCurrencyRefresher::Refresh(double) {
    const bool isPurchasable = CurrencyPrice::Missing(_prices).empty();
    // SetPurchasable stays silent when the flag keeps its value, so that case has to raise the
    // event itself. Either way the listeners are told once.
    if (isPurchasable == IsPurchasable())
        RefreshAvailability();
    else
        SetPurchasable(isPurchasable);
}

// Works from the sums per currency, so a currency that several prices share appears once.
std::vector<Ref<CurrencySO>> MultiCurrencyRefresher::GetBlockingCurrencies() const {
    std::vector<Ref<CurrencySO>> blocking;
    for (const CurrencyPrice& price : CurrencyPrice::Missing(_prices)) blocking.push_back(price.Currency);
    return blocking;
}

CurrencyRefresher::CurrencyRefresher(Ref<CurrencySO> currency, double amount)
    : _currency(std::move(currency)), _amount(amount) {
    _currency->onAmountChanged().Add(this, &CurrencyRefresher::Refresh);
    // The argument is the size of a change and isn't used; the call only compares the present
    // amount with the price.
    Refresh(0);
}

CurrencyTransaction::CurrencyTransaction(Ref<CurrencySO> currency, double amount)
    : CurrencyTransaction(currency, amount, currency->GetMoreOptions) {}

CurrencyTransaction::CurrencyTransaction(Ref<CurrencySO> currency, double amount,
                                         std::vector<GetMoreOption> getMoreOptions)
    : _currency(std::move(currency)), _amount(amount), _getMoreOptions(std::move(getMoreOptions)) {}

void CurrencyTransaction::OnRead() const {
    if (!(_amount >= 0)) throw FormatError("amount can't be below 0");
}

// The checker gets copies of the currency reference and the amount, so it doesn't depend on this
// transaction staying alive.
std::shared_ptr<PurchasableChecker> CurrencyTransaction::MakeChecker() {
    return std::make_shared<CurrencyRefresher>(_currency, _amount);
}

std::string CurrencyTransaction::GetPriceText(Color purchasable, Color notPurchasable) const {
    // A price of 0 shows the translated word instead of a number, and neither the colours nor the
    // icon setting apply.
    if (_amount == 0) return Localization::GetTranslation("l_free");
    return PriceText(*_currency, _amount, purchasable, notPurchasable, PriceWithIcon);
}

void CurrencyTransaction::ExecuteTransaction(OnComplete onComplete, TransactionLocation location) {
    const bool paid = _currency->Consume(_amount, location);
    // The callback comes last and no member is used after it, so it may release this transaction.
    // An empty callback is allowed.
    if (onComplete) onComplete(paid);
}

void CurrencyTransaction::OnNotPurchasable() {
    // Passes this price's own options; the constructor with two arguments would take those of the
    // currency instead.
    GetMoreService::GetMoreCurrencies(std::array{CurrencyPrice(_currency, _amount, _getMoreOptions)});
}

std::shared_ptr<CurrencyTransaction> AsGemPrice(const std::shared_ptr<ITransaction>& price) {
    const auto amount = Unwrap<CurrencyTransaction>(price);
    // The tests run from left to right, so a price of another kind or one without a currency gives
    // null before the Id is read.
    return amount && amount->Currency() && amount->Currency()->Id == ItemNames::Diamonds ? amount : nullptr;
}

// Prices built here are separated by two spaces, while a default-constructed transaction starts
// with the single space from the class.
MultiCurrencyTransaction::MultiCurrencyTransaction(std::vector<CurrencyPrice> prices)
    : Separator("  "), _prices(std::move(prices)) {}

std::shared_ptr<PurchasableChecker> MultiCurrencyTransaction::MakeChecker() {
    return std::make_shared<MultiCurrencyRefresher>(_prices);
}

std::string MultiCurrencyTransaction::GetPriceText(Color purchasable, Color notPurchasable) const {
    std::string text;
    for (const CurrencyPrice& price : _prices) {
        // Comparing addresses finds the first element even if a later one has equal values. It
        // needs the loop variable to be a reference: a copy would never match, and the text would
        // begin with a separator.
        if (&price != &_prices.front()) text += Separator;
        text += PriceText(*price.Currency, price.Price, purchasable, notPurchasable);
    }
    return text;
}

void MultiCurrencyTransaction::ExecuteTransaction(OnComplete onComplete, TransactionLocation location) {
    // Pay takes everything or nothing, so false means that no currency was touched.
    const bool paid = CurrencyPrice::Pay(_prices, location);
    if (onComplete) onComplete(paid);
}

void MultiCurrencyTransaction::OnNotPurchasable() { GetMoreService::GetMoreCurrencies(_prices); }

}  // namespace ombrik
