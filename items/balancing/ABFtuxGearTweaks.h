#pragma once

#include "items/definitions/ScriptableGear.h"

namespace ombrik {

class RaritySO;

// What the variant for new players changes in two gears' definitions, for as long as the game runs.
class ABFtuxGearTweaks : public Asset {
    DESCRIBED_CLASS(ABFtuxGearTweaks, Asset)

public:
    void Apply() const;
    void Restore() const;  // to the values of everybody else

private:
    Ref<ScriptableGear> _mako;
    Ref<RaritySO> _makoRarity, _makoRarityControl;
    Ref<ScriptableGear> _fireSpell;
    SpawningTier _fireSpawningTierRegular{}, _fireSpawningTierRegularControl{};
};

}  // namespace ombrik
