#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// The numbers of gears and units that can be changed while they are in use.
DESCRIBED_ENUM(StatNames, POWER, DAMAGE, HEALING, HEALTH, CRIT_CHANCE, CRIT_MULTIPLIER, SPAWN_RATE, COOLDOWN,
               SPEED, ATTACK_RANGE, PRODUCTION_REQUIREMENT, LUCK, DODGE_CHANCE, GEAR_COST,
               PRODUCTION_COOLDOWN, LIFESTEAL, MELEE_CLEAVE_RANGE, MELEE_CLEAVE_MAX_TARGETS)

}  // namespace ombrik
