/*
 * Turns gestures into input and simulates frames until the game has taken it. Taps, swipes and
 * carried gears are planned through Input, and Finish then steps until nothing is waiting, so
 * these calls return only when the gesture is over. The wheel works differently: it is turned a
 * notch, some frames pass, and the distance is measured again.
 */
#include "playtest/players/Hand.h"

#include "board/input/GearPlacementModule.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

void Hand::Wait(double seconds) const {
    // Half a second makes 30 frames; less than half a frame makes none.
    for (int frame = RoundToInt(seconds / Frame); frame > 0; --frame) _step();
}

void Hand::CheckReach(const SceneObject& control) {
    const auto hits = EventSystem::RaycastAll(ElementFrame::MiddleOnScreen(control));
    if (hits.empty() || !hits.front()->IsBelow(control))
        throw Error(Format("{0} can't be tapped: {1} lies there.", control.Name(),
                           hits.empty() ? "nothing" : hits.front()->Name()));
}

void Hand::Tap(const SceneObject& control) const { TapAt(ElementFrame::MiddleOnScreen(control)); }

void Hand::TapAt(Vec2 screenPoint) const {
    Input::Tap(screenPoint);
    Finish();
}

void Hand::Swipe(Vec2 from, Vec2 to) const {
    constexpr int frames = 20;
    Input::Press(from);
    for (int i = 1; i <= frames; ++i) {
        Input::Move(from + (to - from) * (static_cast<float>(i) / frames));
        Input::Wait(1);
    }
    Input::Wait(frames);  // a list that is still moving would glide on
    Input::Release();
    Finish();
    Wait(0.5);
}

void Hand::BringIntoView(const SceneObject& control) const {
    const auto list = control.GetComponentInParent<ScrollRect>();
    if (!list) return;
    const SceneObject& view = *list->Viewport()->Owner();
    const float room = ElementFrame::Of(view).Area.Height * ElementFrame::ToScreen(view).ScaleY() / 2;
    Input::Move(ElementFrame::MiddleOnScreen(view));
    float before = 0;
    for (int turns = 0; turns < 500; ++turns) {
        const float distance = ElementFrame::MiddleOnScreen(control).Y - ElementFrame::MiddleOnScreen(view).Y;
        // If the last turn moved nothing, the list is at its end, and the control may lie closer
        // to the edge. With half a height of 300 pixels, it must be within 270 otherwise, but
        // within 300 there.
        const bool isAtEnd = std::exchange(before, distance) == distance;
        if (std::abs(distance) < room * (isAtEnd ? 1 : 0.9f)) return;
        Input::TurnWheel(distance < 0 ? -1 : 1);
        Wait(0.05);
    }
    throw Error("The wheel doesn't lead there.");
}

void Hand::Carry(Vec2 from, Vec2 to) const {
    const auto onScreen = [](Vec2 place) {
        const Vec3 point = Camera::Main()->WorldToScreen({place.X, place.Y, 0});
        return Vec2{point.X, point.Y};
    };
    constexpr int frames = 20;
    Input::Drag(onScreen(from), onScreen({to.X, to.Y - GearPlacementModule::HeightInHand()}), frames);
    Finish();
    Wait(0.5);  // until gears have moved to their places, and the shop is back after a sale
}

void Hand::Finish() const {
    ++_touches;
    do _step();
    while (Input::IsWaiting());
    // One more frame, in which the game can react to the last input.
    _step();
}

}  // namespace ombrik
