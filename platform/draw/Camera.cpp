/*
 * Converts between world, viewport and screen, and finds the cameras that draw. Each camera enters
 * itself in a shared list when it is made and leaves it when destroyed; Active() and Main() filter
 * that list at every call. The conversions rest on Bounds() and ScreenArea(), so they follow the
 * object's position and the display's size without anything stored. ToScreen() is the same mapping
 * as one transform, with the shaking added.
 */
#include "platform/draw/Camera.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/core/Error.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Camera, _orthographicSize, _viewport, _background, _depth, _layers)

namespace {
// All cameras, those of templates too. Main() is called too often to search the scenes.
std::vector<Camera*> cameras;
}  // namespace

Camera::Camera() { cameras.push_back(this); }
Camera::~Camera() { std::erase(cameras, this); }

std::vector<Ref<Camera>> Camera::Active() {
    std::vector<Ref<Camera>> active;
    for (Camera* camera : cameras) {
        if (camera->IsActiveAndEnabled()) active.push_back(camera);
    }
    // Stable, so that cameras of equal depth keep the order in which they were made and don't swap
    // from frame to frame.
    std::ranges::stable_sort(
        active, [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->_depth < b->_depth; });
    return active;
}

Ref<Camera> Camera::Main() {
    Ref<Camera> main;
    for (Camera* camera : cameras) {
        if (!camera->IsActiveAndEnabled()) continue;
        if (camera->Owner()->Tag() == "MainCamera") return camera;
        // Only remembered, because a tagged camera may still follow in the list.
        if (!main) main = camera;
    }
    return main;
}

Rect Camera::ScreenArea() const {
    const Vec2 size = Display::Size();
    return {_viewport.X * size.X, _viewport.Y * size.Y, _viewport.Width * size.X, _viewport.Height * size.Y};
}

float Camera::Aspect() const {
    const Rect area = ScreenArea();
    // A viewport without height would divide by zero; it counts as square.
    return area.Height > 0 ? area.Width / area.Height : 1;
}

Rect Camera::Bounds() const {
    // With a size of 5 on a full screen of 720 x 1280 the aspect is 0.5625, so the camera shows
    // 5.625 x 10 units, at 128 pixels a unit.
    const Vec2 half{_orthographicSize * Aspect(), _orthographicSize};
    const Vec2 middle = Vec2::Of(Owner()->Position());
    return Rect::Between(middle - half, middle + half);
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    const Rect bounds = Bounds();
    return {(point.X - bounds.X) / bounds.Width, (point.Y - bounds.Y) / bounds.Height,
            point.Z - Owner()->Position().Z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
    const Rect bounds = Bounds();
    return {bounds.X + point.X * bounds.Width, bounds.Y + point.Y * bounds.Height,
            point.Z + Owner()->Position().Z};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Rect area = ScreenArea();
    const Vec3 inViewport = WorldToViewport(point);
    return {area.X + inViewport.X * area.Width, area.Y + inViewport.Y * area.Height, inViewport.Z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
    const Rect area = ScreenArea();
    return ViewportToWorld({(point.X - area.X) / area.Width, (point.Y - area.Y) / area.Height, point.Z});
}

void Camera::Shake(float strength, float seconds) {
    _shakeStrength = strength;
    _shakeSeconds = seconds;
    // Unscaled time, so the shaking runs on at its own pace when the game's time is slowed.
    _shakeStart = Clock::UnscaledTime();
}

Vec2 Camera::ShakeNow() const {
    const double time = Clock::UnscaledTime() - _shakeStart;
    // Also covers a camera that was never shaken: its duration is 0, and the division below is not
    // reached.
    if (time >= _shakeSeconds) return {0, 0};
    // Two oscillations with unrelated frequencies look random.
    const float strength = _shakeStrength * float(1 - time / _shakeSeconds);
    return Vec2{float(std::sin(time * 71)), float(std::cos(time * 53))} * strength;
}

void Camera::SpreadGround(Vec2 heights, float front, float back) {
    // Equal heights would make GroundShift() divide by zero.
    if (heights.Y <= heights.X) throw InvalidArgumentError("The ground of a camera has no height.");
    _groundHeights = heights;
    _groundFront = front;
    _groundBack = back;
}

float Camera::GroundShift(float height) const {
    // 1 at the lower end, 0 at the upper. With heights (0, 4), front 2 and back 0, a height of 1
    // gives 0.75 and a shift of -1.5.
    const float way = (_groundHeights.Y - height) / (_groundHeights.Y - _groundHeights.X);
    return -std::lerp(_groundBack, _groundFront, std::clamp(way, 0.0f, 1.0f));
}

Affine Camera::ToScreen() const {
    const Rect bounds = Bounds(), area = ScreenArea();
    const Vec2 scale{area.Width / bounds.Width, area.Height / bounds.Height};
    // Read from the right: the lower left corner of the bounds goes to the origin, units become
    // pixels, then the viewport's corner is added. The shaking is added before scaling, so its
    // strength is in world units.
    return Affine::Moved(area.Min()) * Affine::Scaled(scale.X, scale.Y) *
           Affine::Moved(ShakeNow() - bounds.Min());
}

bool Camera::Shows(int layer) const {
    return _layers.empty() || std::ranges::find(_layers, layer) != _layers.end();
}

}  // namespace ombrik
