/*
 * Names the described fields of the perk data types and holds no logic.
 */
#include "actions/perks/PerkData.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PerkSerializer, Id, Level)
DESCRIBE(GearPerkSerializer, Id, Level, IsShared, Slot, GearIndex)
DESCRIBE(PerkServiceData, Perks, Pool)
DESCRIBE(PerkData, Instances)

}  // namespace ombrik
