#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class GearInputController;
class SpellRangeIndicator;
class TargetingService;

// While spells hit only what is below their gear, a pressed gear that aims shows how far it reaches.
class SpellRangeIndicatorController : public Component {
    DESCRIBED_CLASS(SpellRangeIndicatorController, Component)

public:
    static bool IsShownFor(const GearController& gear, const TargetingService& targeting);
    void Hide();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { _press = {}; }
    void LateUpdate() override;
    void OnDestroyed() override;

private:
    void OnGearPressed(GearController& gear);
    void Refresh();

    Ref<GearInputController> _gearInputController;
    Ref<SpellRangeIndicator> _indicatorTemplate;
    Ref<SpellRangeIndicator> _indicator;
    Ref<GearController> _trackedGear;
    float _rangeHalfWidth = 0;
    ScopedConnection _press;  // while it is enabled
};

}  // namespace ombrik
