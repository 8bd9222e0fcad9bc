/*
 * Works out where a UI object lies by going from the root of its tree down to it, each step
 * turning the parent's frame into the child's. A rectangle's frame has its origin at the pivot,
 * with the area relative to that. Alpha and the blocking of pointers are handed down the same way,
 * and the canvas above turns the result into pixels.
 */
#include "platform/ui/ElementFrame.h"

#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

ElementFrame ElementFrame::Of(const SceneObject& object) {
    const Ref<SceneObject> parent = object.Parent();
    return (parent ? Of(*parent) : ElementFrame()).Below(object);
}

Affine ElementFrame::ToScreen(const SceneObject& object) {
    const auto canvas = object.GetComponentInParent<Canvas>();
    return (canvas ? canvas->WorldToScreen() : Affine()) * Of(object).Plane();
}

Vec2 ElementFrame::MiddleOnScreen(const SceneObject& object) {
    return ToScreen(object).Apply(Of(object).Area.Size() * 0.5f);
}

ElementFrame ElementFrame::Below(const SceneObject& child) const {
    ElementFrame frame = *this;
    Vec3 place;
    const Ref<RectTransform> rectangle = RectTransform::Of(child);
    if (!rectangle) {
        place = child.LocalPosition();
    } else if (Area.Width == 0 && Area.Height == 0) {  // it may be that of a canvas
        place = rectangle->LocalPosition();
        frame.Area = rectangle->Area();
    } else {
        const Vec2 pivot = rectangle->PivotIn(Area), size = rectangle->SizeIn(Area);
        place = {pivot.X, pivot.Y, rectangle->AnchoredPosition3D().Z};
        // A size of 200 by 100 with a pivot of (0.5, 0.5) gives an area from (-100, -50), so scale
        // and rotation go around the pivot.
        frame.Area = {-size.X * rectangle->Pivot().X, -size.Y * rectangle->Pivot().Y, size.X, size.Y};
    }
    frame.Origin = ToWorld(place);

    const Vec3 scale = child.LocalScale() * (rectangle ? rectangle->Zoom() : 1);
    const Quaternion rotation = child.LocalRotation();
    if (rotation == Quaternion()) {
        frame.AxisX = AxisX * scale.X;
        frame.AxisY = AxisY * scale.Y;
        frame.AxisZ = AxisZ * scale.Z;
    } else {
        const auto turn = [&](Vec3 step) {
            // Turned within the parent first, then led along the parent's axes, which already hold
            // what comes from above.
            const Vec3 turned = rotation.Rotate(step);
            return AxisX * turned.X + AxisY * turned.Y + AxisZ * turned.Z;
        };
        frame.AxisX = turn({scale.X, 0, 0});
        frame.AxisY = turn({0, scale.Y, 0});
        frame.AxisZ = turn({0, 0, scale.Z});
    }

    for (const auto& component : child.Components()) {
        const auto* group = component->As<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        // Multiplied, so 0.5 below 0.5 gives 0.25; once pointers pass through, nothing further
        // down can block them again.
        frame.Alpha = Alpha * group->Alpha();
        frame.BlocksRaycasts = BlocksRaycasts && group->BlocksRaycasts();
    }
    return frame;
}

}  // namespace ombrik
