#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A shadow that stays on the ground, and shrinks as what throws it rises.
class ShadowProjector : public Component {
    DESCRIBED_CLASS(ShadowProjector, Component)

public:
    static constexpr float ScaleUnitPerYOffset = 0.25f;

    void SetStartingScale(Vec3 scale) { _startingScale = scale; }
    void AddY(float amount) { _yPosition += amount; }
    void SetYPosition(float height) { _yPosition = height; }

    bool FollowsHeight = true;  // not while its object is in the air

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    Ref<SceneObject> _shadowTransform;
    Ref<SceneObject> _trackingTransform;
    bool _initializeOnStart = true;
    Vec3 _startingScale{1, 1, 1};
    float _yPosition = 0;
};

}  // namespace ombrik
