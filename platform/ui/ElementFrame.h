#pragma once

#include "platform/draw/Affine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// What holds for one object of the UI: its place in the world, and what it takes over from those above it.
// Drawing and ray casts hand it down the tree, so that each object costs the same however deep it lies.
struct ElementFrame {
    Vec3 AxisX{1, 0, 0}, AxisY{0, 1, 0}, AxisZ{0, 0, 1};  // where a step along the object's own axes leads
    Vec3 Origin;
    Rect Area;  // what its rectangle fills; without one, the area of the parent
    float Alpha = 1;
    bool BlocksRaycasts = true;

    static ElementFrame Of(const SceneObject& object);
    // From the lower left corner of an object's area to pixels of the screen.
    static Affine ToScreen(const SceneObject& object);
    static Vec2 MiddleOnScreen(const SceneObject& object);  // where one taps it, in pixels
    ElementFrame Below(const SceneObject& child) const;

    Vec3 ToWorld(Vec3 point) const { return Origin + AxisX * point.X + AxisY * point.Y + AxisZ * point.Z; }
    // From the lower left corner of the area.
    Affine Plane() const {
        return Affine{Vec2::Of(AxisX), Vec2::Of(AxisY), Vec2::Of(Origin)} * Affine::Moved(Area.Min());
    }
};

}  // namespace ombrik
