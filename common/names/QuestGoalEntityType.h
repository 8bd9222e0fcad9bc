#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// What quests count when something is released, killed or improved.
DESCRIBED_ENUM(QuestGoalEntityType, Any = -1, Brute = 1, Grunt, Ranger, Special, Boss, Boomerang, Rock, Gear,
               Troop)

}  // namespace ombrik
