/*
 * Compares one currency with those that block a button's price and shows a message in the middle
 * of the screen if it is among them.
 */
#include "collection/upgrade/MissingCurrency.h"

#include <algorithm>

#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "framework/screens/UIManager.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Format.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

void SayMissing(const PurchaseButton& button, ItemNames currency, const std::string& nameKey) {
    const auto prices =
        std::dynamic_pointer_cast<MultiCurrencyRefresher>(button.Transaction()->PurchasableChecker());
    const auto missing = prices->GetBlockingCurrencies();
    const auto wanted = GetWallet()->Get(currency);
    // Silent when the payment failed because of something else, so a caller may call this after
    // each refusal.
    if (std::ranges::find(missing, wanted) == missing.end()) return;
    // Without a key the currency goes by its own name.
    const std::string name = nameKey.empty() ? wanted->Name() : Localization::GetTranslation(nameKey);
    InfoPopupController::Say(Format(Localization::GetTranslation("l_not_enough"), name),
                             UIManager::ScreenCenter);
}

}  // namespace ombrik
