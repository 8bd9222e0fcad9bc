#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class AudioSourceVariable;

// Lets a heavy unit be heard while it walks: a step each time its object has moved a stride further.
class Footsteps : public Component {
    DESCRIBED_CLASS(Footsteps, Component)

public:
    void OnFirstFrame() override;
    void Update() override;

private:
    Ref<AudioSourceVariable> _sound;
    float _stride = 0.45f;
    float _way = 0;    // since the last step
    float _place = 0;  // along the battlefield, in the last frame
};

}  // namespace ombrik
