/*
 * Decides where a player who can't pay is sent. Several prices are reduced to the missing ones,
 * sorted by priority and handed one at a time to GetMoreCurrency, which opens the shop, the gem
 * popup or a popup for that currency. The chain goes on through `onStay`, so a branch that doesn't
 * call it ends the chain.
 */
#include "commerce/prices/GetMoreService.h"

#include <algorithm>
#include <array>

#include "commerce/BuyGemsCanvasController.h"
#include "commerce/IAPCanvasController.h"
#include "commerce/prices/GetItemPopups.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr std::array ItemPriority{ItemNames::Diamonds, ItemNames::BlueCoins, ItemNames::GreenCoins,
                                  ItemNames::RankToken, ItemNames::Gxp};

// Yields a position in the array, so an earlier entry sorts first. A currency that isn't listed
// gets the end position and comes last.
auto PriorityOf(const CurrencyPrice& price) { return std::ranges::find(ItemPriority, price.Currency->Id); }

void GetMore(const CurrencyPrice& price, const std::function<void()>& onStay = nullptr) {
    const auto& options =
        price.GetMoreOptions.empty() ? price.Currency->GetMoreOptions : price.GetMoreOptions;
    GetMoreService::GetMoreCurrency(price.Currency, price.Price, options, onStay);
}

void GetMoreOneByOne(std::span<const CurrencyPrice> prices) {
    const auto missing = CurrencyPrice::Missing(prices);  // less than before, if the player has bought some
    if (missing.empty()) return;
    // The rest is copied into the callback, because the span may be gone when the popup closes.
    // With blue and green coins missing, blue may come first; after that popup, green is checked
    // again and skipped if there is enough by then.
    GetMore(missing.front(),
            [later = std::vector(missing.begin() + 1, missing.end())] { GetMoreOneByOne(later); });
}

}  // namespace

bool GetMoreService::IsShopUnlocked() {
    const auto unlocks = GetData<UIUnlockSave>();
    return unlocks && unlocks->IsUnlocked(ShopUnlockID);
}

void GetMoreService::GetMoreCurrencies(std::span<const CurrencyPrice> prices) {
    if (prices.size() == 1) {
        GetMore(prices.front());
        return;
    }
    auto missing = CurrencyPrice::Missing(prices);
    // Missing gems come first, and the gem branch of GetMoreCurrency doesn't call `onStay`, so
    // nothing follows them.
    std::ranges::stable_sort(missing, {}, PriorityOf);
    GetMoreOneByOne(missing);
}

void GetMoreService::GetMoreCurrency(const Ref<CurrencySO>& currency, double price,
                                     const std::vector<GetMoreOption>& options,
                                     const std::function<void()>& onStay) {
    if (currency->Id == ItemNames::Diamonds) {
        GetMoreDiamond();
    } else if (!GetOpenMainMenu()) {
        BuyGemsCanvasController::Open(TransactionLocation::GetMore, BackdropUsage::TriggerEvent);
    } else if (currency->GetMoreOptions.empty()) {
        // There is no popup for this currency, so the chain moves on at once.
        if (onStay) onStay();
    } else {
        Popup::New<GetCurrencyPopup>(NameOf(currency->Id))
            .OnOpen([=](GetCurrencyPopup& popup) {
                // The owned amount is read when the popup opens: a price of 500 with 320 owned
                // gives 180.
                popup.Initialize(currency, std::max(0.0, price - currency->Amount()), options);
            })
            .OnClose([onStay](GetCurrencyPopup& popup) {
                if (onStay && !popup.HasLedAway()) onStay();
            })
            .SetBackdrop(BackdropUsage::BlockRaycast);
    }
}

void GetMoreService::GetMoreDiamond() {
    const auto menu = GetOpenMainMenu();
    if (!menu) {
        BuyGemsCanvasController::Open(TransactionLocation::GetMore, BackdropUsage::TriggerEvent);
        return;
    }
    if (!menu->ScreenSystem()->IsScreenOpened<IAPCanvasController>())
        menu->SimulateClickOnTab(TabId::IAPShop, false);
    if (!IsShopUnlocked()) return;
    if (const auto shop = menu->ScreenSystem()->Open<IAPCanvasController>()) shop->MoveToGemsSection();
}

}  // namespace ombrik
