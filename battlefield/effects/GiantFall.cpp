/*
 * Throws the body of a fallen boss into the foreground in stages: he staggers, flies in an arc,
 * and settles after the impact. Begin takes the body over as a child and starts the routine Fall.
 * From then on two movements add up: this object travels to the place that Landing picks, while
 * the body turns and shifts inside it until it lies on the ground.
 */
#include "battlefield/effects/GiantFall.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GiantFall, _ink, _impact)

void GiantFall::Begin(const Ref<SceneObject>& body) {
    body->SetParent(Owner());
    for (const auto& part : body->GetComponentsInChildren<SpriteRenderer>()) {  // ends the last hit's flash
        MaterialProperties properties = part->Properties();
        properties.SetFloat("_FlashAmount", 0);
        part->SetProperties(std::move(properties));
    }
    StartRoutine(Fall(body));
}

// Draws the boss towards the middle of the field: with the centre at 0 and him at 5 he lands at 2.
// Without a camera manager he falls where he stands.
Vec3 GiantFall::Landing() const {
    const auto view = CameraManager2D::Instance();
    if (!view) return Owner()->Position();
    constexpr float fromMiddle = 0.4f;  // there a chest may land
    constexpr float beforeTroops = 0.6f, aboveEdge = 0.7f;
    const float x = std::lerp(view->Field().Center().X, Owner()->Position().X, fromMiddle);
    const float nearest = TroopHelper::GetCharacterManager(true)->YSpawnRange().X;
    const float lowestSeen = view->Cam()->Bounds().Y - view->Cam()->GroundShift(nearest);
    // The larger value wins, so he lies before the troops but never too near the lower edge. With
    // nearest at -2 and the edge at -3, -2.6 would be too low and -2.3 is taken.
    return {x, std::max(nearest - beforeTroops, lowestSeen + aboveEdge), 0};
}

// Who is taller than wide lands on his back; a beast rolls over, with its legs in the air.
Routine GiantFall::Fall(Ref<SceneObject> body) {
    constexpr float staggers = 0.12f, flies = 0.62f, height = 1.5f;
    const auto picture = body->GetComponentInChildren<SpriteRenderer>();
    body->SetLocalRotation({});
    if (picture) {  // he may have been stretched by a leap
        picture->Owner()->SetLocalPosition({});
        picture->Owner()->SetLocalRotation({});
        picture->Owner()->SetLocalScale({1, 1, 1});
    }
    // Measured only after the pose is reset, because the middle, the arm and the thickness all
    // derive from these bounds and a leftover tilt or stretch would distort them.
    const Rect area = picture ? picture->Bounds() : Rect{};
    const bool isBeast = area.Width > 1.1f * area.Height;
    const float lean = isBeast ? -12.0f : -9.0f, lying = isBeast ? 180.0f : 84.0f;
    const Vec3 middle{area.Center().X, area.Center().Y, 0};
    // Lying, the middle of the picture is as high above the ground as half of it is thick.
    const Vec2 arm = Affine::Turned(lying).Apply(Vec2::Of(Owner()->ToLocal(middle) - body->LocalPosition()));
    const float thickness = isBeast ? area.Height : area.Width;
    // Takes the turned arm away again, so that the picture's middle and not the body's origin ends
    // above the landing place. A beast 2 high with its origin at the feet has an arm of (0, -1)
    // when turned by 180 degrees; it rests at 0.9 + 1 = 1.9, which puts its middle at 0.9.
    const Vec3 rest{-arm.X, 0.45f * thickness - arm.Y, 0};
    const auto shake = [](float strength, float seconds) {
        if (const auto view = CameraManager2D::Instance()) view->Cam()->Shake(strength, seconds);
    };
    // Detached first, so that the ink stays where he was hit while this object flies off.
    _ink->SetParent(nullptr);
    _ink->SetPosition(middle);
    Destroy(_ink, 2);
    shake(0.12f, 0.3f);
    Tween::LocalRotate(body, {0, 0, lean}, staggers).SetEase(Ease::OutQuad);
    co_await wait::Seconds(staggers);
    // The three tweens share one duration, so the arc, the shift and the turn end together at the
    // impact.
    Tween::Move(Owner(), Landing(), flies).AsJump(height).SetEase(Ease::Linear);
    Tween::LocalMove(body, rest, flies).SetEase(Ease::Linear);
    Tween::LocalRotate(body, {0, 0, lying}, flies).SetEase(Ease::Linear);
    co_await wait::Seconds(flies);
    _impact->SetActive(true);
    shake(0.3f, 0.4f);
    Tween::LocalRotate(body, {0, 0, lying - 7}, 0.1f).SetEase(Ease::OutQuad);
    co_await wait::Seconds(0.1f);
    Tween::LocalRotate(body, {0, 0, lying}, 0.12f).SetEase(Ease::InQuad);
}

}  // namespace ombrik
