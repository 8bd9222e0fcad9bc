#include <cmath>
#include <utility>

#include "common/components/AudioSourceVariable.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Lets a heavy unit be heard while it walks: a step each time its object has moved a stride further.
class Footsteps : public Component {
    DESCRIBED_CLASS(Footsteps, Component)

public:
    void OnFirstFrame() override {
        if (!Display::IsOpen()) SetEnabled(false);
        _place = Owner()->Position().X;
    }
    void Update() override {
        const float place = Owner()->Position().X;
        _way += std::abs(place - std::exchange(_place, place));
        if (_way < _stride) return;
        _way = 0;
        _sound->Play();
    }

private:
    Ref<AudioSourceVariable> _sound;
    float _stride = 0.45f;
    float _way = 0;    // since the last step
    float _place = 0;  // along the battlefield, in the last frame
};
DESCRIBE(Footsteps, _sound, _stride)

}  // namespace ombrik
