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

    void OnRead() const;  // refuses a price below 0, which would pay the player

    // The prices that the player can't pay. Prices in the same currency are added up before.
    static std::vector<CurrencyPrice> Missing(std::span<const CurrencyPrice> prices);
    // Takes all prices, or none and returns false.
    static bool Pay(std::span<const CurrencyPrice> prices, TransactionLocation location);

    Ref<CurrencySO> Currency;
    double Price = 0;
    std::vector<GetMoreOption> GetMoreOptions;
};

}  // namespace ombrik
