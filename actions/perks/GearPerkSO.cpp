/*
 * Lists the described fields of perks and their levels; a gear perk adds none of its own.
 */
#include "actions/perks/GearPerkSO.h"

#include "actions/blackboard/ParameterForms.h"
#include "actions/runtime/Action.h"

#include "items/RaritySO.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(PerkLevelData, Actions)
DESCRIBE(APerkSO, ConfigParameters, Levels)
DESCRIBE(GearPerkSO)

}  // namespace ombrik
