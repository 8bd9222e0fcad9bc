#include "run/shop/PurchaseShopController.h"

#include "board/gear/GearController.h"
#include "platform/data/Describe.h"
#include "run/shop/GearStoreSlot.h"

namespace ombrik {

DESCRIBE(PurchaseShopController, _allSlots)

void PurchaseShopController::OnDisabled() {
    if (openShop == this) openShop = nullptr;
}

std::vector<Ref<GearController>> PurchaseShopController::GetCurrentGearsInSlots() const {
    std::vector<Ref<GearController>> gears;
    for (const auto& slot : _allSlots) gears.push_back(slot->GearDisplay());
    return gears;
}

}  // namespace ombrik
