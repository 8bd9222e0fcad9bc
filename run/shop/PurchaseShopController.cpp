#include "run/shop/PurchaseShopController.h"

#include "board/gear/GearController.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/GearStoreSlot.h"

namespace ombrik {

DESCRIBE(PurchaseShopController, _allSlots, (_content, Optional), Fight, Reroll)

void PurchaseShopController::OnDisabled() {
    if (openShop == this) openShop = nullptr;
}

std::vector<Ref<GearController>> PurchaseShopController::GetCurrentGearsInSlots() const {
    std::vector<Ref<GearController>> gears;
    for (const auto& slot : _allSlots) gears.push_back(slot->GearDisplay());
    return gears;
}

void PurchaseShopController::Open(std::function<void()> onFight) {
    _onFight = std::move(onFight);
    Owner()->SetActive(true);
    if (_content) _content->SetActive(true);
    openShop = this;
    RollOffers();
    GetNotificationService()->Notify(NotificationGameplay::ShopOpened);
}

void PurchaseShopController::Close(bool) {
    GetNotificationService()->Notify(NotificationGameplay::ShopClosed);
    Clear();
    Owner()->SetActive(false);
    if (_content) _content->SetActive(false);
    if (const auto onFight = std::exchange(_onFight, nullptr)) onFight();
}

void PurchaseShopController::Reroll() {
    constexpr int price = 5;
    if (GameWorldStatsManager::Instance()->TrySpendCoins(price)) RollOffers();
}

void PurchaseShopController::Clear() {
    for (const auto& slot : _allSlots) {
        const auto old = slot->GearDisplay();
        if (!old) continue;
        old->SetCurrentGearHolder(nullptr);
        Destroy(old->Owner());
    }
}

// Half of the time something that produces, otherwise a gear of the deck.
void PurchaseShopController::RollOffers() {
    Clear();
    const auto deck = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
    for (const auto& slot : _allSlots) {
        Ref<GearController> gear;
        if (deck.empty() || Random::Shared().Below(2) == 0) {
            gear = GetItemService()
                       ->Get<ScriptableGear>(ItemNames::GearProductionOne)
                       ->InstantiateGear(slot->Owner());
        } else {
            const auto& drawn =
                deck[static_cast<std::size_t>(Random::Shared().Below(static_cast<int>(deck.size())))];
            gear = drawn->GearSettings->InstantiateGear(drawn, slot->Owner());
        }
        gear->SetCurrentGearHolder(slot);
    }
}

}  // namespace ombrik
