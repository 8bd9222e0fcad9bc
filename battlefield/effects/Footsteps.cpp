#include "battlefield/effects/Footsteps.h"

#include <cmath>
#include <utility>

#include "common/components/AudioSourceVariable.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Footsteps, _sound, _stride)

void Footsteps::OnFirstFrame() {
    if (!Display::IsOpen()) SetEnabled(false);
    _place = Owner()->Position().X;
}

void Footsteps::Update() {
    const float place = Owner()->Position().X;
    _way += std::abs(place - std::exchange(_place, place));
    if (_way < _stride) return;
    _way = 0;
    _sound->Play();
}

}  // namespace ombrik
