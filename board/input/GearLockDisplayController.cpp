#include "board/input/GearLockDisplayController.h"

#include "board/gear/GearController.h"
#include "board/modules/GearLockModule.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearLockDisplayController)

void GearLockDisplayController::Initialize(GearController& gear) { _gear = &gear; }

void GearLockDisplayController::LateUpdate() {
    if (_gear && !_gear->LockModule().Moveable())
        Owner()->SetPosition(_gear->Position());
    else
        Owner()->SetActive(false);
}

}  // namespace ombrik
