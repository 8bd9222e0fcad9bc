/*
 * Registers the fields of a plain settings type by name and has no logic of its own.
 */
#include "common/config/ABTestingHeroBuildingConfig.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABTestingHeroBuildingConfig, Enable, PlayerTowerBaseHP, EnemyTowerHealthShare, RevivePopupDelay,
         StoreReappearDelay, AllowTargetingBehind, TowerClampOffset)

}  // namespace ombrik
