#pragma once

#include <functional>
#include <span>

#include "items/prices/CurrencyPrice.h"

namespace ombrik {

// Helps players who lack something to get it: for gems it opens the shop, for the rest a popup that lists the
// ways. Outside the lobby it always opens the popup that sells gems.
class GetMoreService {
public:
    static constexpr const char* ShopUnlockID = "IAPShopDisplay";

    // If gems are missing too, only gems are offered. All else comes one after the other.
    static void GetMoreCurrencies(std::span<const CurrencyPrice> prices);
    // `onStay` is called when the player has closed the popup without being led elsewhere.
    static void GetMoreCurrency(const Ref<CurrencySO>& currency, double price,
                                const std::vector<GetMoreOption>& options,
                                const std::function<void()>& onStay = nullptr);
    static void GetMoreDiamond();
    static bool IsShopUnlocked();
};

}  // namespace ombrik
