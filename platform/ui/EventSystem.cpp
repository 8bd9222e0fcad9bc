/*
 * Turns touches and mouse input into calls on the components of UI elements. In the input phase of
 * a frame each touch goes through Bring, which looks up the topmost element beneath it and drives
 * that finger's Pointer from press through moves to release; the mouse without a button follows.
 * An event goes to the nearest object, from the element upwards, that has an enabled handler for
 * it. A press may end as a click or become a drag, which cancels the click unless the pressed
 * object itself is dragged. The pointers, the focus and the last mouse position outlive a frame
 * and are cleared by the reset hook.
 */
#include "platform/ui/EventSystem.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

namespace {

template <class Handler, class Action>
void ForEachHandler(const Ref<SceneObject>& target, Action action) {
    if (!target) return;
    const std::vector<Ref<Handler>> handlers = target->GetComponents<Handler>();
    // The handlers are gathered before the first call, but whether one is enabled is asked right
    // before its turn, so one that an earlier handler disables is left out.
    for (const Ref<Handler>& handler : handlers) {
        const auto component = handler.template As<Component>();
        if (!component || !component->IsActiveAndEnabled()) continue;
        Guarded(component->GetType().Name() + ", a pointer event", [&] { action(*handler); });
    }
}

// Calls all components of an object that take the event; tells whether there was one.
template <class Handler>
bool Send(const Ref<SceneObject>& target, void (Handler::*call)(const PointerEvent&),
          const PointerEvent& event) {
    bool isTaken = false;
    ForEachHandler<Handler>(target, [&](Handler& handler) {
        isTaken = true;
        (handler.*call)(event);
    });
    return isTaken;
}

// The nearest object, from this one upwards, that takes the event.
template <class Handler>
Ref<SceneObject> FindHandler(Ref<SceneObject> object) {
    for (; object; object = object->Parent()) {
        for (const Ref<Handler>& handler : object->GetComponents<Handler>()) {
            if (handler.template As<Component>()->IsActiveAndEnabled()) return object;
        }
    }
    return nullptr;
}

Event<const Ref<SceneObject>&> clicking;
bool isClicking = false;

bool SendClick(const Ref<SceneObject>& target, const PointerEvent& event) {
    if (target) clicking.Raise(target);
    const bool isInner = std::exchange(isClicking, true);  // a click may click something else
    const bool isTaken = Send(target, &IPointerClickHandler::OnPointerClick, event);
    // Puts back what was there: a nested click leaves true for the outer one, and only the
    // outermost goes back to false.
    isClicking = isInner;
    return isTaken;
}

Ref<SceneObject> TopmostAt(Vec2 point) {
    const auto hits = EventSystem::RaycastAll(point);
    return hits.empty() ? nullptr : hits.front();
}

// One finger on its way, or the mouse with its button down.
struct Pointer {
    PointerEvent Event;
    Ref<SceneObject> Under;    // the element that was pressed
    Ref<SceneObject> Clicked;  // what gets a click if it ends there
    Affine ClickedPlace;       // as it lay when it was pressed
    bool IsHeld = true;        // false when it is released for the moment, since the finger slid off

    void Press() {
        const Ref<Selectable> focus = EventSystem::Focus();
        if (focus && !(Event.Hit && focus->Owns(*Event.Hit))) EventSystem::SetFocus(nullptr);
        Event.PressPosition = Event.Position;
        Under = Event.Hit;
        // When a drag handler answers that this press stops its movement, neither Clicked nor
        // Pressed is set, so the touch that halts a moving list doesn't also press a button in it.
        if (StopsMovement()) return;
        Clicked = FindHandler<IPointerClickHandler>(Event.Hit);
        if (Clicked) ClickedPlace = ElementFrame::ToScreen(*Clicked);
        Event.Pressed = FindHandler<IPointerDownHandler>(Event.Hit);
        // If nobody takes the press, the click target stands in for it, so that BeginDrag can
        // still tell whether the drag is of that same object.
        if (!Send(Event.Pressed, &IPointerDownHandler::OnPointerDown, Event)) Event.Pressed = Clicked;
    }

    void Move() {
        Send(FindHandler<IPointerMoveHandler>(Event.Hit), &IPointerMoveHandler::OnPointerMove, Event);
        // As long as nobody takes the drag, each further move asks again.
        if (!Event.IsDragging && EventSystem::HasMoved(Event)) BeginDrag();
        if (Event.IsDragging)
            Send(Event.Dragged, &IDragHandler::OnDrag, Event);
        else if (Clicked)
            Hold(IsOnClicked());
    }

    void Release(bool isCancelled) {
        // The button comes up before its click is answered, and the click comes before the end of
        // the drag. A cancelled touch skips only the click, so that what was begun is also ended.
        Hold(false);
        if (!isCancelled && IsOnClicked()) SendClick(Clicked, Event);
        if (Event.IsDragging) Send(Event.Dragged, &IDragHandler::OnEndDrag, Event);
    }

private:
    // Releases the pressed button while the finger isn't on it, and presses it again when it comes back.
    void Hold(bool isHeld) {
        // Only a change is passed on, so a finger that slid off before it was lifted doesn't send
        // OnPointerUp twice.
        if (isHeld == std::exchange(IsHeld, isHeld)) return;
        if (isHeld)
            Send(Event.Pressed, &IPointerDownHandler::OnPointerDown, Event);
        else
            Send(Event.Pressed, &IPointerUpHandler::OnPointerUp, Event);
    }

    bool StopsMovement() const {
        bool isStopped = false;
        ForEachDraggable([&](const Ref<SceneObject>& object) {
            ForEachHandler<IDragHandler>(
                object, [&](IDragHandler& handler) { isStopped |= handler.OnDragPossible(Event); });
            return false;
        });
        return isStopped;
    }

    // Calls `action` for the object and those above it, until it returns true.
    void ForEachDraggable(auto action) const {
        for (auto object = FindHandler<IDragHandler>(Under); object;
             object = FindHandler<IDragHandler>(object->Parent())) {
            if (action(object)) return;
        }
    }

    // A button may move when it is pressed, so the place where it lay at that time counts.
    bool IsOnClicked() const {
        if (!Clicked) return false;
        const auto isAt = [&](const Ref<SceneObject>& hit) {
            return FindHandler<IPointerClickHandler>(hit) == Clicked;
        };
        // Leads from the place at the press to the place now. If the button has moved by (0, 10)
        // since, a finger at (100, 200) is also tested at (100, 210).
        const Affine way = ElementFrame::ToScreen(*Clicked) * ClickedPlace.Inverse();
        return isAt(Event.Hit) || isAt(TopmostAt(way.Apply(Event.Position)));
    }

    // The click on a button that lies on the dragged object, such as in a list, is cancelled.
    void BeginDrag() {
        ForEachDraggable([&](const Ref<SceneObject>& object) {
            ForEachHandler<IDragHandler>(
                object, [&](const IDragHandler& handler) { Event.IsDragging |= handler.TakesDrag(Event); });
            // The first object from below with a handler that takes the drag gets it; one that
            // refuses leaves it to those above.
            if (Event.IsDragging) Event.Dragged = object;
            return Event.IsDragging;
        });
        if (!Event.IsDragging) return;
        if (Event.Pressed != Event.Dragged) {
            // Has to come before Pressed is cleared, or the button would never get its
            // OnPointerUp.
            Hold(false);
            Event.Pressed = Clicked = nullptr;
        }
        Send(Event.Dragged, &IDragHandler::OnBeginDrag, Event);
    }
};

std::map<int, Pointer> pointers;  // by touch
Ref<Selectable> focus;
Vec2 lastMousePosition;

void Bring(const Touch& touch) {
    // A touch that wasn't followed from its beginning, such as one under way when the pointers
    // were cleared, is ignored until it ends.
    if (touch.Phase != TouchPhase::Began && !pointers.contains(touch.Id)) return;
    Pointer& pointer = pointers[touch.Id];
    pointer.Event.PointerId = touch.Id;
    pointer.Event.Position = touch.Position;
    pointer.Event.Delta = touch.Delta;
    if (touch.Phase != TouchPhase::Stationary) pointer.Event.Hit = TopmostAt(touch.Position);
    switch (touch.Phase) {
        case TouchPhase::Began:
            pointer.Press();
            break;
        case TouchPhase::Moved:
            pointer.Move();
            break;
        case TouchPhase::Stationary:
            break;
        case TouchPhase::Ended:
        case TouchPhase::Cancelled:
            pointer.Release(touch.Phase == TouchPhase::Cancelled);
            pointers.erase(touch.Id);
            break;
    }
}

// The mouse without a button.
void BringMouse() {
    const Vec2 position = Input::PointerPosition();
    const Vec2 delta = position - std::exchange(lastMousePosition, position);
    // Moves are left to the touches while there are any, yet the wheel still counts.
    const bool isMoving = !(delta == Vec2{0, 0}) && Input::Touches().empty();
    if (!isMoving && Input::Wheel() == 0) return;
    PointerEvent event{
        .Position = position, .Delta = delta, .Scroll = Input::Wheel(), .Hit = TopmostAt(position)};
    if (isMoving)
        Send(FindHandler<IPointerMoveHandler>(event.Hit), &IPointerMoveHandler::OnPointerMove, event);
    if (event.Scroll != 0) Send(FindHandler<IScrollHandler>(event.Hit), &IScrollHandler::OnScroll, event);
}

const FrameHook hook(FramePhase::Input, 1, [] {
    // A copy, so that a handler that changes the list of touches can't upset the loop.
    for (const Touch& touch : std::vector(Input::Touches())) Bring(touch);
    BringMouse();
});
const ResetHook reset([] {
    pointers.clear();
    clicking.RemoveAll();
    focus = nullptr;
    lastMousePosition = {};
});

}  // namespace

std::vector<Ref<SceneObject>> EventSystem::RaycastAll(Vec2 screenPoint) {
    std::vector<Ref<SceneObject>> hits;
    const std::vector<Ref<Canvas>> canvases = Canvas::Active();
    // Active lists the canvases as they are drawn, so the last one is the front-most and its hits
    // go first.
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        const auto more = (*canvas)->Raycast(screenPoint);
        hits.insert(hits.end(), more.begin(), more.end());
    }
    return hits;
}

bool EventSystem::IsPointerOverUI() { return bool(TopmostAt(Input::PointerPosition())); }

bool EventSystem::HasMoved(const PointerEvent& event) {
    // On a screen of 1080 by 1920 this is 15 pixels, and exactly 15 already counts as moved.
    const float trembling = std::min(Display::Size().X, Display::Size().Y) / 72;  // of a finger
    return Distance(event.Position, event.PressPosition) >= trembling;
}

Event<const Ref<SceneObject>&>& EventSystem::Clicking() { return clicking; }

bool EventSystem::IsClicking() { return isClicking; }

bool EventSystem::Click(const Ref<SceneObject>& target, PointerEvent event) {
    if (!event.Hit) event.Hit = target;
    return SendClick(FindHandler<IPointerClickHandler>(target), event);
}

Ref<Selectable> EventSystem::Focus() { return focus; }

void EventSystem::SetFocus(const Ref<Selectable>& control) {
    if (control == focus) return;
    // The new focus stands before the old control hears of its loss, so a dropdown that closes
    // then doesn't clear it.
    const Ref<Selectable> before = std::exchange(focus, control);
    if (before) Guarded("the loss of the focus", [&] { before->OnFocusChanged(false); });
    // The answer to the loss may have set the focus elsewhere; then this control is told nothing.
    if (control && focus == control) control->OnFocusChanged(true);
}

}  // namespace ombrik
