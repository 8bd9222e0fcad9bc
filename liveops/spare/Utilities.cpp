/*
 * Looks up a currency's sign by its exact, case-sensitive code: "JPY" and "CNY" both give "¥",
 * while "usd" comes back unchanged.
 */
#include "liveops/spare/Utilities.h"

#include <map>

namespace ombrik::Tesker {

std::string CurrencyHelper::GetCurrencyCharacter(const std::string& isoCode) {
    static const std::map<std::string, std::string> signs = {
        {"USD", "$"},   {"EUR", "€"}, {"GBP", "£"}, {"JPY", "¥"}, {"CNY", "¥"}, {"KRW", "₩"},
        {"RUB", "₽"}, {"UAH", "₴"}, {"INR", "₹"}, {"TRY", "₺"}, {"VND", "₫"}, {"BRL", "R$"},
    };
    const auto found = signs.find(isoCode);
    return found == signs.end() ? isoCode : found->second;
}

}  // namespace ombrik::Tesker
