#pragma once

#include "framework/NotificationEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;

// Ice around a gear, which it freezes.
class IceGearController : public Component {
    DESCRIBED_CLASS(IceGearController, Component)

public:
    void FreezeGear(const Ref<GearController>& gear);
    void FreezeGearFromCombat(const Ref<GearController>& gear);  // at most until the wave ends

    void OnDestroyed() override;

private:
    void OnWaveFinished(NotificationEventData data);

    Ref<GearController> _attachedGear;
};

}  // namespace ombrik
