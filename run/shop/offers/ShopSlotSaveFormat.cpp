/*
 * Reads the kind of a saved slot and checks that its index still fits the shop.
 */
#include "run/shop/offers/ShopSlotSaveFormat.h"

#include "persistence/records/LocalSaves.h"

namespace ombrik {

SlotKind ShopSlotSaveFormat::ReadKind(const SerializedShopSlot& record) {
    if (record.SlotKind == ToSavedKind(SlotKind::Standard)) return SlotKind::Standard;
    if (record.SlotKind == ToSavedKind(SlotKind::BestGearRv)) return SlotKind::BestGearRv;
    // A number that matches neither kind leaves the decision to the premium flag.
    return record.IsPremium ? SlotKind::BestGearRv : SlotKind::Standard;
}

// With a slotCount of 3, indexes 0 to 2 pass.
bool ShopSlotSaveFormat::IsRestorable(const SerializedShopSlot& record, int slotCount) {
    return record.SlotIndex >= 0 && record.SlotIndex < slotCount;
}

}  // namespace ombrik
