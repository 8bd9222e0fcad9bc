#pragma once

#include "board/gear/AGearModule.h"

namespace ombrik {

// Runs the abilities of a gear that the player has unlocked.
class GearPerkModule : public AGearModule {
public:
    explicit GearPerkModule(GearController& gear) : AGearModule(gear) {}
};

}  // namespace ombrik
