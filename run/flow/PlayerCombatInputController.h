#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class AudioSourceVariable;

// Answers taps on the battlefield with a spark and a sound. They have no other effect.
class PlayerCombatInputController : public Component {
    DESCRIBED_CLASS(PlayerCombatInputController, Component)

public:
    void Update() override;

private:
    float _critChance01 = 0.2f;  // of getting a larger spark
    Ref<AudioSourceVariable> _audioSource;
};

}  // namespace ombrik
