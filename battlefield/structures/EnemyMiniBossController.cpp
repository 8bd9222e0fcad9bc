#include "battlefield/structures/EnemyMiniBossController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(EnemyMiniBossController)

}  // namespace ombrik
