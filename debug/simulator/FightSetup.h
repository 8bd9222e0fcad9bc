#pragma once

#include <optional>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class ScriptableTroop;
class TroopController;

// What all battles of developers have in common: those of texts, of keys and of the simulator.
class FightSetup {
public:
    // A unit that joins its side there, or at the next place of its side. What can't walk stands within reach, and who makes
    // an entrance within sight. Nobody keeps what a chest would hold.
    static Ref<TroopController> Send(ScriptableTroop& troop, bool isAlly, double power,
                                     std::optional<Vec2> place = std::nullopt);
    // Whether somebody is left to fight for that side, without `fallen`. Who is possessed for a while still stands for his own.
    static bool Stands(bool isAlly, const TroopController* fallen = nullptr);
    // Both sides are gone, with all that flies.
    static void Clear();
};

}  // namespace ombrik
