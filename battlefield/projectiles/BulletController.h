#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class TroopController;

// Flies straight down onto the enemies and hits each that it touches once, until it reaches the ground.
class BulletController : public Component {
    DESCRIBED_CLASS(BulletController, Component)

public:
    Vec3 Direction;

    void SetAttackInformation(double damage, double structureDamage, float critMultiplier);
    float MovementSpeed() const { return _movementSpeed; }

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    void HitTouched();
    void Land();

    float _movementSpeed = 2;
    float _deltaForImpact = 1;
    Ref<SceneObject> _trailRenderer, _impactObject;  // both stay behind when it is destroyed
    float _killY = 0;
    double _damage = 0, _structureDamage = 0;
    float _critMultiplier = 1;
    std::vector<Ref<TroopController>> _ignoreCharacters;  // hit already
};

// Puts an effect where the camera looks.
class SimpleAttackCameraPositioner : public Component {
    DESCRIBED_CLASS(SimpleAttackCameraPositioner, Component)

public:
    void OnFirstFrame() override;

private:
    bool _centerX = false, _centerY = false;
    bool _forcePositionY = false;
    float _forcedYPosition = 0;
};

}  // namespace ombrik
