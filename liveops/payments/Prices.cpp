/*
 * Ties the fields of each kind of price to their JSON keys and describes prices as readable text.
 */
#include "liveops/payments/Prices.h"

#include <fmt/format.h>

#include "platform/data/Describe.h"

namespace ombrik::Tesker {

// Receipts of purchases are stored with these keys, so a renamed key no longer matches the
// receipts already on a player's disk.
DESCRIBE(IPrice)
DESCRIBE(RealCurrencyPrice, (ProductId, "productId"), (Type, "type"))
DESCRIBE(VirtualCurrencyPrice, (CurrencyType, "currencyType"), (Amount, "amount"), (Type, "type"))
DESCRIBE(RewardedVideoPrice, (Amount, "amount"), (Type, "type"))
DESCRIBE(FreePrice, (Type, "type"))

std::string RealCurrencyPrice::ToText() const { return "RealCurrency: " + ProductId; }
std::string VirtualCurrencyPrice::ToText() const {
    return fmt::format("VirtualCurrency: {} {}", CurrencyType, Amount);
}
std::string RewardedVideoPrice::ToText() const { return fmt::format("RewardedVideo: {}", Amount); }

}  // namespace ombrik::Tesker
