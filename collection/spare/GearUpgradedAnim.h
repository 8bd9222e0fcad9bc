#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class RectTransform;

// Lets an upgraded card shrink from the middle of the screen into its place.
class GearUpgradedAnim : public Component {
    DESCRIBED_CLASS(GearUpgradedAnim, Component)

public:
    void OnFirstFrame() override;

private:
    Routine Fly();

    Ref<RectTransform> _gearView;
    Ref<RectTransform> _gearRoot;  // the place where it ends
    float _startingScale = 2, _endingScale = 2;
    float _motionDuration = 0.25f;
    Curve _motionCurve, _scaleDownCurve;
};

}  // namespace ombrik
