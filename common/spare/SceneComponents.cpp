/*
 * Small scene behaviours that share no state: movement, delayed destruction and activation,
 * reports about an object's life, and placement on the ground. They are driven by the component
 * callbacks, and the two that move objects work in the late update.
 */
#include "common/spare/SceneComponents.h"

#include "common/utility/UsefulExtensions.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/TextLabel.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(SimpleMoveController, MovementVector, IsActive)
DESCRIBE(DestroyAfterDelay, _delay)
DESCRIBE(ActivateObjects, _delay, _objects, SetActive)
DESCRIBE(SimpleActivationTrackingController)
DESCRIBE(DestroyHelper)
DESCRIBE(TextAndImageSetter, (_text, Optional), (_image, Optional))
DESCRIBE(SimpleGroundCaster, _transformToMove, _raycastOrigin, _raycastOffset, _raycastLength, _groundOffset,
         _useLocalOffset)

void SimpleMoveController::LateUpdate() {
    if (!IsActive) return;
    // Scaling by the frame time keeps the speed independent of the frame rate: 2 units a second
    // over 0.5 seconds is a step of 1.
    Owner()->SetPosition(Owner()->Position() + MovementVector * static_cast<float>(Clock::DeltaTime()));
}

void DestroyAfterDelay::OnFirstFrame() { Destroy(Owner(), _delay); }

void ActivateObjects::SetActive(bool active) { UsefulExtensions::SetActive(_objects, active); }

void ActivateObjects::OnEnabled() {
    // Without a delay the objects are active before this call returns; no routine is started.
    if (_delay <= 0)
        SetActive(true);
    else
        StartRoutine(ActivateLater());
}

// Cancels an activation that is still waiting. Objects that are already active stay so.
void ActivateObjects::OnDisabled() { StopAllRoutines(); }

Routine ActivateObjects::ActivateLater() {
    co_await wait::RealSeconds(_delay);
    SetActive(true);
}

void SimpleActivationTrackingController::AttachToObject(const Ref<SceneObject>& target) {
    Owner()->SetParent(target);
    // Raised even when the new parent changes nothing, so that listeners learn the present state.
    ActivationStatusChanged.Raise(Owner()->IsActiveInHierarchy());
}

void DestroyHelper::OnDestroyed() {
    if (AttachedObject) AttachedObject->OnHelperDestroyed();
}

void TextAndImageSetter::Set(const std::string& text, const Ref<Sprite>& sprite) {
    if (_text) _text->SetText(text);
    if (_image) _image->SetSprite(sprite);
}

std::optional<RayHit> SimpleGroundCaster::FindGround(Vec2 point, float distance, float radius,
                                                     int layerMask) {
    // A radius of 0 or less means a plain ray.
    if (radius > 0) return Physics::CircleCast(point, radius, {0, -1}, distance, layerMask);
    return Physics::RayCast(point, {0, -1}, distance, layerMask);
}

void SimpleGroundCaster::LateUpdate() {
    const Vec3 origin = _raycastOrigin->Position() + _raycastOffset;
    const auto hit = FindGround(Vec2::Of(origin), _raycastLength);
    // Without ground in reach the object stays where it is.
    if (!hit) return;
    // The hit has no depth, so Z comes from the origin. Setting the position anew also keeps the
    // offset below from adding up over the frames.
    _transformToMove->SetPosition({hit->Point.X, hit->Point.Y, origin.Z});
    if (_useLocalOffset)
        _transformToMove->SetLocalPosition(_transformToMove->LocalPosition() + _groundOffset);
    else
        _transformToMove->SetPosition(_transformToMove->Position() + _groundOffset);
}

}  // namespace ombrik
