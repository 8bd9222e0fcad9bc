/*
 * Overwrites one value in each of two shared gear definitions, so whoever reads them later sees
 * the change. Restore writes the authored control values, not the ones found before Apply.
 */
#include "items/balancing/ABFtuxGearTweaks.h"

#include "items/RaritySO.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABFtuxGearTweaks, _mako, _makoRarity, _makoRarityControl, _fireSpell, _fireSpawningTierRegular,
         _fireSpawningTierRegularControl)

void ABFtuxGearTweaks::Apply() const {
    _mako->Rarity = _makoRarity;
    _fireSpell->SpawningTierRegular = _fireSpawningTierRegular;
}

void ABFtuxGearTweaks::Restore() const {
    _mako->Rarity = _makoRarityControl;
    _fireSpell->SpawningTierRegular = _fireSpawningTierRegularControl;
}

}  // namespace ombrik
