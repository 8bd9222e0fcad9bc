#include "battlefield/structures/EnemyStructureController.h"

#include "battlefield/units/TroopHealthController.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(EnemyStructureController, _spawnTransform, _healthController, _originOffsetForDamage,
         DamageWhenNoAllies)

}  // namespace ombrik
