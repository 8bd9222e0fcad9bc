/*
 * Faces world objects toward a camera and fits a pixel-perfect reference resolution to a camera's
 * viewport. For the facing, the first frame settles the camera and records the scale, and later
 * frames multiply that recorded scale, so the scaling does not build up.
 */
#include "common/spare/CameraHelpers.h"

#include <numbers>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/draw/VirtualCamera.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"

namespace ombrik {

DESCRIBE(CameraLookAt, _constrainY, _flipY, _hardCameraClamp, _scaleWithDistance, _distanceScale, _scaleRange,
         (_cam, Optional))
DESCRIBE(PixelPerfectCameraHelper, _cameraReference, _cam)

namespace {

// Looks along a direction, upright.
Quaternion LookRotation(Vec3 direction) {
    constexpr float degrees = 180 / std::numbers::pi_v<float>;
    // The level length makes straight up a defined case: it gives -90 degrees of pitch. For {0, 1,
    // 1} the result is -45 about X and 0 about Y.
    const float level = Vec2{direction.X, direction.Z}.Length();
    return Quaternion::FromEuler(
        {-std::atan2(direction.Y, level) * degrees, std::atan2(direction.X, direction.Z) * degrees, 0});
}

}  // namespace

void CameraLookAt::OnFirstFrame() {
    // A canvas beside this component overrides an assigned camera.
    if (const auto canvas = Owner()->GetComponent<Canvas>()) _cam = canvas->ViewingCamera();
    if (!_cam) _cam = Camera::Main();
    _baseScale = Owner()->LocalScale();
}

void CameraLookAt::LateUpdate() {
    if (!_cam) return;
    Vec3 direction = _cam->Owner()->Position() - Owner()->Position();
    if (_constrainY && !_hardCameraClamp) direction.Y = 0;
    if (_scaleWithDistance) {
        // With a constrained Y the distance is the level one. At 10 of 25 the share is 0.4, so a
        // range of 1 to 2 gives 1.4 times the size.
        const float share = Clamp01(direction.Length() / _distanceScale);
        Owner()->SetLocalScale(_baseScale * Lerp(_scaleRange.X, _scaleRange.Y, share));
    }
    if (_hardCameraClamp)
        Owner()->SetRotation(_cam->Owner()->Rotation());
    else if (direction.Length() > 0)
        Owner()->SetRotation(LookRotation(direction) * Quaternion::FromEuler({0, _flipY ? 180.0f : 0, 0}));
}

Routine PixelPerfectCameraHelper::SetReferenceResolution() {
    co_await wait::NextFrame();
    // A viewport width of 0.5 doubles the reference width to 2160.
    _cameraReference->ReferenceWidth = RoundToInt(1080 / _cam->Viewport().Width);
    _cameraReference->ReferenceHeight = RoundToInt(1920 / _cam->Viewport().Height);
}

}  // namespace ombrik
