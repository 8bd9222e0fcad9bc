#include "battlefield/units/TroopController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopController)
DESCRIBE(FallingTroopController)

}  // namespace ombrik
