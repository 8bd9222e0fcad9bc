#pragma once

#include <optional>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class ScriptableTroop;
class TroopController;

// What all battles for developers share: those written as text, those started by keys, and those of the simulator.
class FightSetup {
public:
    // Adds a unit to a side, at `place` or at the next free place. Structures and units that can't walk are
    // put into the field, near the edge of their side. Structures drop no chest.
    static Ref<TroopController> Send(ScriptableTroop& troop, bool isAlly, double power,
                                     std::optional<Vec2> place = std::nullopt);
    // Whether somebody is left to fight for that side, apart from `fallen`. A possessed unit still counts for its own side.
    static bool Stands(bool isAlly, const TroopController* fallen = nullptr);
    // Removes both sides and all projectiles.
    static void Clear();
};

}  // namespace ombrik
