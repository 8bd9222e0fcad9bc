/*
 * Lists both managers in the container's description for the platform.
 */
#include "battlefield/stage/CharacterManagerContainer.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CharacterManagerContainer, AllyManager, EnemyManager)

}  // namespace ombrik
