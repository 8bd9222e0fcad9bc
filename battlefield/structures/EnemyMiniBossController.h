#pragma once

#include "battlefield/structures/EnemyStructureController.h"

namespace ombrik {

// A structure that fights alone.
class EnemyMiniBossController : public EnemyStructureController {
    DESCRIBED_CLASS(EnemyMiniBossController, EnemyStructureController)
};

}  // namespace ombrik
