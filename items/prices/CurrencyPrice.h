#pragma once

#include <span>
#include <vector>

#include "items/currencies/CurrencySO.h"

namespace ombrik {

struct CurrencyPrice {
    DESCRIBED_RECORD(CurrencyPrice)
    CurrencyPrice() = default;
    CurrencyPrice(Ref<CurrencySO> currency, double price);
    CurrencyPrice(Ref<CurrencySO> currency, double price, std::vector<GetMoreOption> getMoreOptions);

    // Those that the player can't pay, with prices in the same currency added up. No checker is needed.
    static std::vector<CurrencyPrice> Missing(std::span<const CurrencyPrice> prices);
    // All of them, or nothing and false.
    static bool Pay(std::span<const CurrencyPrice> prices, TransactionLocation location);

    Ref<CurrencySO> Currency;
    double Price = 0;
    std::vector<GetMoreOption> GetMoreOptions;
};

}  // namespace ombrik
