/*
 * Judges the current deck against the inventory of the gear service: whether it is full enough to
 * play, how strong it is, and whether an unequipped gear could still go into it. Dummies are
 * passed over when the inventory is searched, and several gears of one kind count as one.
 */
#include "items/gears/GearDeckbuilding.h"

#include <set>

#include "items/gears/GearService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/session/NakamaManager.h"

namespace ombrik {

IInventoryHolder<Gear>& GearDeckbuilding::InventoryHolder() const { return _gearService; }
GearData& GearDeckbuilding::SaveSystem() const { return *GetData<GearData>(); }

bool GearDeckbuilding::CanPlay() const {
    if (!CurrentDeck()) return false;
    int filled = 0, open = 0;
    for (const Slot<Gear>& slot : *CurrentDeck()) {
        filled += !slot.IsEmpty();
        open += !slot.IsLocked();
    }
    std::set<ItemNames> kinds;
    for (const auto& gear : _gearService.Inventory()) {
        if (!gear->IsDummy()) kinds.insert(gear->Id());
    }
    // With 3 kinds owned and 5 open slots, 3 filled slots are enough; with 8 kinds all 5 are
    // needed.
    return filled >= std::min(static_cast<int>(kinds.size()), open);
}

double GearDeckbuilding::GetTotalPower() const {
    double power = 0;
    if (!CurrentDeck()) return power;
    for (const Slot<Gear>& slot : *CurrentDeck()) {
        if (!slot.IsEmpty()) power += slot.Content()->Power;
    }
    return power;
}

std::shared_ptr<Gear> GearDeckbuilding::GetSameGearEquiped(const Gear& gear) const {
    const int slot = FindEquipedIndexById(gear.Id());
    return slot < 0 ? nullptr : (*CurrentDeck())[slot].Content();
}

bool GearDeckbuilding::IsDeckNotCompleted() const {
    if (PlayerLevel() < GearService::MinLevelForDeckRestriction || !HasFreeSlot()) return false;
    return std::ranges::any_of(_gearService.Inventory(), [this](const auto& gear) {
        return !gear->IsDummy() && !gear->IsEquipped && !GetSameGearEquiped(*gear);
    });
}

}  // namespace ombrik
