#include "tutorial/pointing/Fingertip.h"

#include <algorithm>

#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

namespace {

// How many pixels of the finger can't be seen.
float Hidden(const SceneObject& finger) {
    const auto rectangle = RectTransform::Of(finger);
    if (!rectangle) return 0;
    const Rect area = rectangle->WorldRect();
    const Vec2 screen = Display::Size(), end = area.Max();
    return std::max({0.0f, -area.X, end.X - screen.X}) + std::max({0.0f, -area.Y, end.Y - screen.Y});
}

}  // namespace

Vec2 PlaceOnScreen(const SceneObject& object) {
    if (object.Placement())
        return ElementFrame::ToScreen(object).Apply(ElementFrame::Of(object).Area.Size() * 0.5f);
    const auto camera = Camera::Main();
    return Vec2::Of(camera ? camera->WorldToScreen(object.Position()) : object.Position());
}

void LayFinger(SceneObject& finger, Vec2 tip, Quaternion rotation) {
    constexpr Vec3 turns[] = {{}, {0, 180, 0}, {180, 0, 0}, {180, 180, 0}};
    finger.SetPosition(tip);
    Quaternion best;
    float leastHidden = 1e9f;
    for (const Vec3& turn : turns) {
        finger.SetRotation(rotation * Quaternion::FromEuler(turn));
        const float hidden = Hidden(finger);
        if (hidden < leastHidden) {
            leastHidden = hidden;
            best = finger.Rotation();
        }
        if (hidden == 0) break;
    }
    finger.SetRotation(best);
}

}  // namespace ombrik
