#pragma once

#include "items/definitions/ScriptableGear.h"

namespace ombrik {

class RaritySO;

// The variant for new players changes the definitions of two gears until the program ends.
class ABFtuxGearTweaks : public Asset {
    DESCRIBED_CLASS(ABFtuxGearTweaks, Asset)

public:
    void Apply() const;
    void Restore() const;  // sets the values that everybody else has

private:
    Ref<ScriptableGear> _mako;
    Ref<RaritySO> _makoRarity, _makoRarityControl;
    Ref<ScriptableGear> _fireSpell;
    SpawningTier _fireSpawningTierRegular{}, _fireSpawningTierRegularControl{};
};

}  // namespace ombrik
