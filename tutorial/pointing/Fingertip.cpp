/*
 * Turns and places the tutorial's finger on the screen. A goal in pixels comes from PlaceOnScreen
 * or the caller, and LayAtBest then really puts the finger in each candidate pose, measures it
 * with Cost and returns to the cheapest one. LayFinger keeps the pivot on the goal and weighs only
 * the screen's edges, while PointAtElement moves it away from the middle and weighs texts too.
 */
#include "tutorial/pointing/Fingertip.h"

#include <algorithm>
#include <initializer_list>
#include <limits>

#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

namespace {

// How bad it would be to place the finger here. Parts outside of the screen cost more than things that it hides.
float Cost(const SceneObject& finger, const std::vector<WrittenThing>& names) {
    const auto rectangle = RectTransform::Of(finger);
    if (!rectangle) return 0;
    const Rect area = rectangle->WorldRect();
    constexpr float ofHidden = 10;
    const float seen = CommonArea(area, {0, 0, Display::Size().X, Display::Size().Y});
    // The 1 forgives rounding at the edges. If a finger covers 10000 square pixels and 9000 of
    // them are on the screen, this part costs 10 * (10000 - 9000 - 1) = 9990.
    return ofHidden * std::max(area.Width * area.Height - seen - 1, 0.0f) + WrittenThing::Cost(names, area);
}

// Tries the finger from all sides and at each of the distances from the middle, as parts of the goal's size, and leaves it
// where the cost is lowest.
void LayAtBest(SceneObject& finger, Vec2 goal, Vec2 size, Quaternion rotation,
               std::initializer_list<float> distances, const std::vector<WrittenThing>& names) {
    constexpr Vec3 turns[] = {{},         {0, 180, 0}, {180, 0, 0},  {180, 180, 0},
                              {0, 0, 90}, {0, 0, -90}, {0, 180, 90}, {0, 180, -90}};
    const auto lay = [&](const Vec3& turn, float distance) {
        const Quaternion whole = rotation * Quaternion::FromEuler(turn);
        finger.SetRotation(whole);
        // The shift follows the finger's own vertical axis after turning, so each turn moves it to
        // the side of the goal from which it points.
        finger.SetPosition(goal - Vec2::Of(whole.Rotate({0, distance, 0})));
    };
    const Vec3* bestTurn = turns;
    float bestDistance = 0, leastCost = std::numeric_limits<float>::max();
    for (const float part : distances) {
        for (const Vec3& turn : turns) {
            // Turns about Z lay the finger sideways, so there the width counts. For an element of
            // 300 by 100, the part 0.22 gives 66 pixels sideways, but 22 upright.
            const float distance = part * (turn.Z == 0 ? size.Y : size.X);
            lay(turn, distance);
            const float cost = Cost(finger, names);
            // On a tie the earlier pose stays, so the order of distances and turns is also the
            // order of preference: nearer first, unturned first.
            if (cost >= leastCost) continue;
            leastCost = cost;
            bestTurn = &turn;
            bestDistance = distance;
        }
    }
    // The loop leaves the finger in the last pose that it tried, not in the best.
    lay(*bestTurn, bestDistance);
}

}  // namespace

Vec2 PlaceOnScreen(const SceneObject& object) {
    if (object.Placement()) return ElementFrame::MiddleOnScreen(object);
    const auto camera = Camera::Main();
    return Vec2::Of(camera ? camera->WorldToScreen(object.Position()) : object.Position());
}

void LayFinger(SceneObject& finger, Vec2 goal, Quaternion rotation) {
    LayAtBest(finger, goal, {}, rotation, {0}, {});
}

void PointAtElement(SceneObject& finger, const SceneObject& element, Quaternion rotation,
                    std::vector<WrittenThing> written) {
    const auto rectangle = RectTransform::Of(element);
    if (!rectangle) return LayFinger(finger, PlaceOnScreen(element), rotation);
    constexpr float ofOwnName = 3;
    const auto others = written.size();
    CollectWrittenThings(element, written);
    // Only the entries that were just added for the element itself count threefold; the caller's
    // texts before them keep their weight. The list is a copy, so the caller doesn't see the
    // change.
    for (auto i = others; i < written.size(); ++i) written[i].Weight *= ofOwnName;
    LayAtBest(finger, PlaceOnScreen(element), rectangle->WorldRect().Size(), rotation, {0.22f, 0.42f},
              written);
}

}  // namespace ombrik
