#include "board/production/GearTroopSpawnerController.h"

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearTroopSpawnerController, troop)

}  // namespace ombrik
