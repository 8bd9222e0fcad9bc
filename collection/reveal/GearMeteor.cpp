/*
 * Moves a meteor in a straight line from start to target while its projectile sways across that
 * line. Two tweens of equal length do this: one moves the whole object and raises onArrived at the
 * end, the other moves the child.
 */
#include "collection/reveal/GearMeteor.h"

#include <cmath>
#include <numbers>

#include "items/RaritySO.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(GearMeteor, _projectile, _particle, _sparks, _meteorImage)

void GearMeteor::Launch(const LaunchData& data, const Ref<RaritySO>& rarity) {
    if (rarity) {
        _particle->StartColor = rarity->Colors.MeteorTrailColor;
        _sparks->StartColor = rarity->Colors.MeteorSparksColor;
        _meteorImage->SetColor(rarity->Colors.MeteorColor);
    }
    const Vec2 way = data.Target - data.Start;
    const Vec2 direction = way.Normalized();
    // Distance by speed: 600 units at a speed of 300 take 2 seconds. The speed must not be zero.
    const float seconds = way.Length() / data.Speed;
    const float angle = std::atan2(direction.Y, direction.X) * 180 / std::numbers::pi_v<float>;
    // Without rotation the meteor points up. A flight straight up has an angle of 90 and gives 0,
    // one to the right gives -90.
    Owner()->SetLocalRotation(Quaternion::FromEuler({0, 0, angle - 90}));
    const auto rectangle = RectTransform::Of(*Owner());
    rectangle->SetAnchoredPosition(data.Start);
    Tween::AnchoredMove(rectangle, data.Target, seconds).SetEase(Ease::Linear).OnComplete([=, this] {
        onArrived.Raise({direction, seconds});
        Destroy(Owner(), 1);
    });
    Tween::Value(0.0f, 1.0f, seconds,
                 [this, data](float part) {
                     const float wave = std::sin(part * data.Frequency * 2 * std::numbers::pi_v<float>);
                     const Vec3 place = _projectile->LocalPosition();
                     // Frequency is the number of full waves in a flight. With 1 and an amplitude
                     // of 20, the projectile is at 20 after a quarter and at -20 after three
                     // quarters. The last step sets 0, so it arrives on the line at any frequency.
                     _projectile->SetLocalPosition({part < 1 ? data.Amplitude * wave : 0, place.Y, place.Z});
                 })
        .SetEase(Ease::Linear)
        .BindTo(this);
}

}  // namespace ombrik
