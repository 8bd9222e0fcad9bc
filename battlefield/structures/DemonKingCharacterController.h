#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Summons help at regular intervals during the combat.
class DemonKingCharacterController : public Component {
    DESCRIBED_CLASS(DemonKingCharacterController, Component)

public:
    void Update() override;

private:
    float _spawnCooldown = 2;
    Ref<SceneObject> _spawnObject;
    float _specialAttackCooldown = 0;  // until the next summons, in seconds
};

}  // namespace ombrik
