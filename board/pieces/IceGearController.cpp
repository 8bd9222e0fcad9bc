#include "board/pieces/IceGearController.h"

#include "board/gear/GearController.h"
#include "board/modules/GearLockModule.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(IceGearController)

void IceGearController::FreezeGear(const Ref<GearController>& gear) {
    gear->LockModule().AddFreezeEnforcer(this);
    _attachedGear = gear;
}

void IceGearController::FreezeGearFromCombat(const Ref<GearController>& gear) {
    FreezeGear(gear);
    GetNotificationService()->Subscribe(NotificationGameplay::WaveFinished, this,
                                        &IceGearController::OnWaveFinished);
}

void IceGearController::OnWaveFinished(NotificationEventData) { Destroy(Owner()); }

void IceGearController::OnDestroyed() {
    if (const auto bus = GetNotificationService())
        bus->UnSubscribe(NotificationGameplay::WaveFinished, this, &IceGearController::OnWaveFinished);
    if (_attachedGear) _attachedGear->LockModule().RemoveFreezeEnforcer(this);
}

}  // namespace ombrik
