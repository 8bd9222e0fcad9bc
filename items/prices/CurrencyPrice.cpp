/*
 * Checks and takes prices made up of several currencies. Missing and Pay both start from the same
 * sums per currency, so they agree on what the player can afford.
 */
#include "items/prices/CurrencyPrice.h"

#include <algorithm>

#include "items/prices/ITransaction.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PurchasableChecker)
DESCRIBE(ITransaction)
DESCRIBE(CurrencyPrice, Currency, Price, GetMoreOptions)

void CurrencyPrice::OnRead() const {
    // Written as a negation so that NaN is refused too.
    if (!(Price >= 0)) throw FormatError("price can't be below 0");
}

// The currency is copied here, not moved, because the same argument list also reads its options.
// It mustn't be null.
CurrencyPrice::CurrencyPrice(Ref<CurrencySO> currency, double price)
    : CurrencyPrice(currency, price, currency->GetMoreOptions) {}

CurrencyPrice::CurrencyPrice(Ref<CurrencySO> currency, double price,
                             std::vector<GetMoreOption> getMoreOptions)
    : Currency(std::move(currency)), Price(price), GetMoreOptions(std::move(getMoreOptions)) {}

namespace {

// With 40 owned, prices of 30 and 20 in one currency would each pass alone, but their sum of 50
// doesn't. The first price of a currency sets its place in the result and its GetMoreOptions.
std::vector<CurrencyPrice> Sum(std::span<const CurrencyPrice> prices) {
    std::vector<CurrencyPrice> sums;
    for (const CurrencyPrice& price : prices) {
        const auto same = std::ranges::find(sums, price.Currency, &CurrencyPrice::Currency);
        if (same == sums.end())
            sums.push_back(price);
        else
            same->Price += price.Price;
    }
    return sums;
}

// Prices built in code don't go through OnRead, so one below 0 is turned down here and counts as
// missing.
bool IsCovered(const CurrencyPrice& price) {
    return price.Price >= 0 && price.Price <= price.Currency->Amount();
}

}  // namespace

std::vector<CurrencyPrice> CurrencyPrice::Missing(std::span<const CurrencyPrice> prices) {
    auto sums = Sum(prices);
    std::erase_if(sums, IsCovered);
    return sums;
}

bool CurrencyPrice::Pay(std::span<const CurrencyPrice> prices, TransactionLocation location) {
    const auto sums = Sum(prices);
    // All sums are checked before the first Consume, as nothing here gives back what was taken. An
    // empty list passes and costs nothing.
    if (!std::ranges::all_of(sums, IsCovered)) return false;
    for (const CurrencyPrice& price : sums) price.Currency->Consume(price.Price, location);
    return true;
}

}  // namespace ombrik
