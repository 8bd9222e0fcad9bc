#pragma once

#include <span>

#include "items/prices/CurrencyPrice.h"

namespace ombrik {

// Sends players who lack something to where they get it: gems to the shop, the rest to a popup that lists the ways. Outside
// the lobby it is always the popup that sells gems.
class GetMoreService {
public:
    static constexpr const char* ShopUnlockID = "IAPShopDisplay";

    // Gems come first, and when they are missing, nothing else is offered.
    static void GetMoreCurrencies(std::span<const CurrencyPrice> prices);
    static void GetMoreCurrency(const Ref<CurrencySO>& currency, double price,
                                const std::vector<GetMoreOption>& options);
    static void GetMoreDiamond();
    static bool IsShopUnlocked();
};

}  // namespace ombrik
