/*
 * Lists the fields of a slot and of the whole save by name through DESCRIBE.
 */
#include "progression/chests/DailyChestSave.h"

#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SlotSave, Status, ChestItemId, ChestLevel, UpgradeStatuses)
DESCRIBE(DailyChestSave, NextReset, Slots, ChestProgressPercent)

}  // namespace ombrik
