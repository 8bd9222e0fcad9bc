#pragma once

#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

struct SerializedShopSlot;

// Converts offers to and from the save of an unfinished run.
class ShopSlotSaveFormat {
public:
    static int ToSavedKind(SlotKind kind) { return static_cast<int>(kind) + 1; }
    // Older records don't have the kind.
    static SlotKind ReadKind(const SerializedShopSlot& record);
    static bool IsRestorable(const SerializedShopSlot& record, int slotCount);
};

}  // namespace ombrik
