#pragma once

#include <vector>

#include "platform/draw/Affine.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Shows a part of the world on the screen. It looks along the z axis and shows everything in the same size,
// be it near or far.
//
// Points of the screen are pixels with the origin at the bottom left; those of the viewport go from (0, 0) to
// (1, 1). Their z is the distance from the camera.
class Camera : public Component {
    DESCRIBED_CLASS(Camera, Component)

public:
    Camera();
    ~Camera() override;

    // The active one whose object is tagged "MainCamera", or else any active one; null without.
    static Ref<Camera> Main();
    // All active ones, those with a higher depth last: they draw over the others.
    static std::vector<Ref<Camera>> Active();

    float OrthographicSize() const { return _orthographicSize; }  // half of the height that it shows
    void SetOrthographicSize(float size) { _orthographicSize = size; }
    // The part of the screen that it fills, from (0, 0) to (1, 1).
    Rect Viewport() const { return _viewport; }
    void SetViewport(Rect viewport) { _viewport = viewport; }
    float Aspect() const;  // width by height of what it shows
    Rect Bounds() const;   // what it shows of the world

    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;

    // Shakes the picture by up to `strength` units, weaker and weaker. The conversions above stay calm.
    void Shake(float strength, float seconds);

    // Draws what stands on a ground seen from the side further apart, or closer together: at the lower end of `heights`
    // and below it things are moved down by `front`, at the upper end and above it by `back`, between them by something
    // between. They keep their shape. Each object tree of the scene is moved as a whole, by the height of its root, and
    // the one to which the camera belongs not at all: there is the scenery. The conversions above know nothing of it.
    void SpreadGround(Vec2 heights, float front, float back = 0);
    float GroundShift(float height) const;
    float LowestGroundShift() const { return -_groundFront; }

    // For drawing.
    Affine ToScreen() const;  // with the shaking
    Rect ScreenArea() const;
    Color Background() const { return _background; }
    int Depth() const { return _depth; }
    bool Shows(int layer) const;

private:
    Vec2 ShakeNow() const;

    float _orthographicSize = 5;
    Rect _viewport{0, 0, 1, 1};
    Color _background{0, 0, 0, 1};
    int _depth = 0;
    std::vector<int> _layers;  // of the objects that it shows; none: all

    Vec2 _groundHeights{0, 1};
    float _groundFront = 0, _groundBack = 0;

    float _shakeStrength = 0;
    double _shakeSeconds = 0;
    double _shakeStart = 0;
};

}  // namespace ombrik
