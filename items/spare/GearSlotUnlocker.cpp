/*
 * Describes SlotIndexes, the slots that an unlocker reports to its listeners.
 */
#include "items/spare/GearSlotUnlocker.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearSlotUnlocker, SlotIndexes)

}  // namespace ombrik
