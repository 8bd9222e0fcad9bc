/*
 * Locks, opens and fills the shop on behalf of the lessons. The functions look up the open shop
 * anew through Shop(), which gives null unless IsUsable agrees, so they can also be called while
 * the scene ends. Selling belongs to a controller of its own and is switched even without a shop.
 */
#include "tutorial/firstlevel/LessonShop.h"

#include "board/gear/GearController.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearPurchaseModule.h"
#include "framework/BaseGameContext.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/RerollButton.h"

namespace ombrik::FTUE::LessonShop {

bool IsUsable(const Ref<PurchaseShopController>& shop) {
    return shop && !shop->Owner()->IsEnding() && BaseGameContext::TryGet<GameplayService>();
}

namespace {

Ref<PurchaseShopController> Shop() {
    const auto shop = PurchaseShopController::OpenShop();
    return IsUsable(shop) ? shop : nullptr;
}

}  // namespace

std::vector<Ref<GearController>> Offers() {
    const auto shop = Shop();
    return shop ? shop->GetCurrentGearsInSlots() : std::vector<Ref<GearController>>();
}

void Close() {
    LockSelling(true);
    const auto shop = Shop();
    if (!shop) return;
    if (shop->RerollButton()) shop->RerollButton()->SetLocked(true);
    shop->SetFightButtonVisible(false);
}

void Reopen() {
    LockSelling(false);
    if (const auto shop = Shop()) shop->SetFightButtonVisible(true);
}

void UnlockReroll() {
    const auto shop = Shop();
    if (!shop || !shop->RerollButton()) return;
    shop->RerollButton()->SetLocked(false);
    shop->RerollButton()->SetVisible(true);
}

void Restore() {
    // Comes before the test for a shop, so selling is unlocked in any case.
    Reopen();
    UnlockReroll();
    const auto shop = Shop();
    if (!shop) return;
    shop->ClearForcedOffers();
    shop->SetOffersVisible(true);
}

void LockSelling(bool isLocked) {
    if (const auto selling = GearSellingController::Instance()) selling->SetLocked(isLocked);
}

void MakeAffordable(const std::vector<Ref<GearController>>& gears) {
    // The prices are added up first, because the player must afford all the gears together. Prices
    // of 3 and 5 with 6 coins add 2 coins, and with 10 coins nothing changes.
    int price = 0;
    for (const auto& gear : gears) {
        if (gear) price += gear->PurchaseModule().CurrentCost();
    }
    const auto purse = GameWorldStatsManager::Instance();
    if (price > purse->Coins()) purse->IncrementCoins(price - purse->Coins());
}

}  // namespace ombrik::FTUE::LessonShop
