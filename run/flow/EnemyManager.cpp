#include "run/flow/EnemyManager.h"

#include "platform/data/Describe.h"
#include "run/flow/CameraManager2D.h"

namespace ombrik {

DESCRIBE(EnemyManager)

float EnemyManager::GetSideBound() const { return CameraManager2D::Instance()->GetRightBound(); }

}  // namespace ombrik
