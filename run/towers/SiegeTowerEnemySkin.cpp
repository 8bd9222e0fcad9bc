/*
 * Makes the skin's three sprites known to the describing macro.
 */
#include "run/towers/SiegeTowerEnemySkin.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SiegeTowerEnemySkin, TowerSprite, CheckPointsSkin, FinalWaveSkin)

}  // namespace ombrik
