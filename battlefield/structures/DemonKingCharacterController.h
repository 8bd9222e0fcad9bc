#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Calls help to its side as long as the combat lasts.
class DemonKingCharacterController : public Component {
    DESCRIBED_CLASS(DemonKingCharacterController, Component)

public:
    void Update() override;

private:
    float _spawnCooldown = 2;
    Ref<SceneObject> _spawnObject;
    float _specialAttackCooldown = 0;  // what is left of it
};

}  // namespace ombrik
