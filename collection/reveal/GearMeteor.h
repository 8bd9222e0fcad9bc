#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class ParticleSystem;
class RaritySO;

// Flies to a place on a winding way, in the colours of a rarity.
class GearMeteor : public Component {
    DESCRIBED_CLASS(GearMeteor, Component)

public:
    struct LaunchData {
        Vec2 Start, Target;
        float Speed = 1, Amplitude = 0, Frequency = 1;
    };
    struct HitData {
        Vec2 NormalizedDirection;
        float Speed = 0;  // the seconds of its flight, despite the name
    };
    void Launch(const LaunchData& data, const Ref<RaritySO>& rarity = nullptr);
    Event<HitData> onArrived;

private:
    Ref<SceneObject> _projectile;
    Ref<ParticleSystem> _particle, _sparks;
    Ref<Image> _meteorImage;
};

}  // namespace ombrik
