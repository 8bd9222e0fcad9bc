/*
 * Turns pointer positions into a target rotation, which Update approaches a little each frame.
 * Pressing on the target starts the following, and letting go sets the target back to the default
 * rotation.
 */
#include "collection/gears/CardTilt.h"

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Preferences.h"

namespace ombrik {

DESCRIBE(CardTilt, (_tiltTarget, Optional), _maxTiltAngle, _tiltSmoothness, _resetSpeed, _invertX, _invertY)

// Developers can change these values on a device.
void CardTilt::OnCreated() {
    _rect = Owner()->GetComponent<RectTransform>();
    if (!_tiltTarget) _tiltTarget = _rect;
    _maxTiltAngle = Preferences::GetFloat("cheat_max_tilt_angle", _maxTiltAngle);
    _tiltSmoothness = Preferences::GetFloat("cheat_tilt_smoothness", _tiltSmoothness);
    _resetSpeed = Preferences::GetFloat("cheat_reset_speed", _resetSpeed);
    // The flags are stored as integers, and only 1 counts as true.
    _invertX = Preferences::GetInt("cheat_invert_x", _invertX) == 1;
    _invertY = Preferences::GetInt("cheat_invert_y", _invertY) == 1;
}

void CardTilt::OnPointerDown(const PointerEvent& event) {
    // A press that begins outside the target leaves this false, so its moves are ignored.
    _hovered = _tiltTarget->ContainsScreenPoint(event.Position);
}

void CardTilt::OnPointerUp(const PointerEvent&) {
    _hovered = false;
    _targetRotation = {};
}

void CardTilt::OnPointerMove(const PointerEvent& event) {
    if (!_hovered) return;
    const Vec2 point = _rect->ScreenToLocal(event.Position), size = _rect->Size();
    // Half the width means the full angle: on a card 200 wide, 50 from the middle gives 0.5 * 30 =
    // 15 degrees. Beyond the edge the angle grows no further.
    const float x = Clamp(point.X / (size.X / 2), -1.0f, 1.0f) * _maxTiltAngle;
    const float y = Clamp(point.Y / (size.Y / 2), -1.0f, 1.0f) * _maxTiltAngle;
    // Vertical distance turns the card about X, horizontal distance about Y.
    _targetRotation = Quaternion::FromEuler({_invertX ? y : -y, _invertY ? -x : x, 0});
}

void CardTilt::Update() {
    const auto card = _tiltTarget->Owner();
    const float speed = _hovered ? _tiltSmoothness : _resetSpeed;
    // Covers a share of the remaining angle. At 60 frames per second a speed of 10 gives about
    // 0.17 per frame; the clamp stops a long frame from overshooting.
    card->SetLocalRotation(Slerp(card->LocalRotation(), _targetRotation,
                                 Clamp01(static_cast<float>(Clock::UnscaledDeltaTime()) * speed)));
}

}  // namespace ombrik
