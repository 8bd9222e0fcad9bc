/*
 * Describes the tower's page, which lists no fields of its own.
 */
#include "modes/tower/TowerModeScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerModeScreen)

}  // namespace ombrik
