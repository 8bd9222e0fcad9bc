#include "board/gear/GearController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearController, gearName)

}  // namespace ombrik
