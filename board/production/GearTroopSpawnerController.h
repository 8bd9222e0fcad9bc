#pragma once

#include "board/gear/GearController.h"

namespace ombrik {

class ScriptableTroop;

// A gear that releases troops.
class GearTroopSpawnerController : public GearController {
    DESCRIBED_CLASS(GearTroopSpawnerController, GearController)

public:
    Ref<ScriptableTroop> troop;
};

}  // namespace ombrik
