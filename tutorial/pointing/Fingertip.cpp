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

void LayFinger(SceneObject& finger, Vec2 goal, Quaternion rotation, float distance) {
    constexpr Vec3 turns[] = {{}, {0, 180, 0}, {180, 0, 0}, {180, 180, 0}};
    const auto lay = [&](const Vec3& turn) {
        const Quaternion whole = rotation * Quaternion::FromEuler(turn);
        finger.SetRotation(whole);
        finger.SetPosition(goal - Vec2::Of(whole.Rotate({0, distance, 0})));
    };
    const Vec3* best = turns;
    float leastHidden = 1e9f;
    for (const Vec3& turn : turns) {
        lay(turn);
        const float hidden = Hidden(finger);
        if (hidden == 0) return;
        if (hidden >= leastHidden) continue;
        leastHidden = hidden;
        best = &turn;
    }
    lay(*best);
}

}  // namespace ombrik
