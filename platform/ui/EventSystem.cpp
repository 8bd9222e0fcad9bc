#include "platform/ui/EventSystem.h"

#include <algorithm>
#include <map>

#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Selectable.h"

namespace ombrik {

namespace {

// Calls all components of an object that take the event; tells whether there was one.
template <class Handler>
bool Send(const Ref<SceneObject>& target, void (Handler::*call)(const PointerEvent&),
          const PointerEvent& event) {
    if (!target) return false;
    const std::vector<Ref<Handler>> handlers = target->GetComponents<Handler>();
    bool isTaken = false;
    for (const Ref<Handler>& handler : handlers) {
        const auto component = handler.template As<Component>();
        if (!component || !component->IsActiveAndEnabled()) continue;
        isTaken = true;
        Guarded(component->GetType().Name() + ", a pointer event", [&] { ((*handler).*call)(event); });
    }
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

Ref<SceneObject> TopmostAt(Vec2 point) {
    const auto hits = EventSystem::RaycastAll(point);
    return hits.empty() ? nullptr : hits.front();
}

// One finger on its way, or the mouse with its button down.
struct Pointer {
    PointerEvent Event;
    Ref<SceneObject> Clicked;  // what gets a click if it ends there

    void Press() {
        const Ref<Selectable> focus = EventSystem::Focus();
        if (focus && !(Event.Hit && focus->Owns(*Event.Hit))) EventSystem::SetFocus(nullptr);
        Event.PressPosition = Event.Position;
        Clicked = FindHandler<IPointerClickHandler>(Event.Hit);
        Event.Dragged = FindHandler<IDragHandler>(Event.Hit);
        Send(Event.Dragged, &IDragHandler::OnDragPossible, Event);
        Event.Pressed = FindHandler<IPointerDownHandler>(Event.Hit);
        if (!Send(Event.Pressed, &IPointerDownHandler::OnPointerDown, Event)) Event.Pressed = Clicked;
    }

    void Move() {
        Send(FindHandler<IPointerMoveHandler>(Event.Hit), &IPointerMoveHandler::OnPointerMove, Event);
        if (!Event.Dragged) return;
        if (!Event.IsDragging && EventSystem::HasMoved(Event)) BeginDrag();
        if (Event.IsDragging) Send(Event.Dragged, &IDragHandler::OnDrag, Event);
    }

    void Release(bool isCancelled) {
        Send(Event.Pressed, &IPointerUpHandler::OnPointerUp, Event);
        if (!isCancelled && Clicked && FindHandler<IPointerClickHandler>(Event.Hit) == Clicked)
            Send(Clicked, &IPointerClickHandler::OnPointerClick, Event);
        if (Event.IsDragging) Send(Event.Dragged, &IDragHandler::OnEndDrag, Event);
    }

private:
    // What only lies on the dragged thing, such as a button in a list, was not meant.
    void BeginDrag() {
        Event.IsDragging = true;
        if (Event.Pressed != Event.Dragged) {
            Send(Event.Pressed, &IPointerUpHandler::OnPointerUp, Event);
            Event.Pressed = Clicked = nullptr;
        }
        Send(Event.Dragged, &IDragHandler::OnBeginDrag, Event);
    }
};

std::map<int, Pointer> pointers;  // by touch
Ref<Selectable> focus;
Vec2 lastMousePosition;

void Bring(const Touch& touch) {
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
    const bool isMoving = !(delta == Vec2{0, 0}) && Input::Touches().empty();
    if (!isMoving && Input::Wheel() == 0) return;
    PointerEvent event{
        .Position = position, .Delta = delta, .Scroll = Input::Wheel(), .Hit = TopmostAt(position)};
    if (isMoving)
        Send(FindHandler<IPointerMoveHandler>(event.Hit), &IPointerMoveHandler::OnPointerMove, event);
    if (event.Scroll != 0) Send(FindHandler<IScrollHandler>(event.Hit), &IScrollHandler::OnScroll, event);
}

const FrameHook hook(FramePhase::Input, 1, [] {
    for (const Touch& touch : std::vector(Input::Touches())) Bring(touch);
    BringMouse();
});
const ResetHook reset([] {
    pointers.clear();
    focus = nullptr;
    lastMousePosition = {};
});

}  // namespace

std::vector<Ref<SceneObject>> EventSystem::RaycastAll(Vec2 screenPoint) {
    std::vector<Ref<SceneObject>> hits;
    const std::vector<Ref<Canvas>> canvases = Canvas::Active();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
        const auto more = (*canvas)->Raycast(screenPoint);
        hits.insert(hits.end(), more.begin(), more.end());
    }
    return hits;
}

bool EventSystem::IsPointerOverUI() { return bool(TopmostAt(Input::PointerPosition())); }

bool EventSystem::HasMoved(const PointerEvent& event) {
    const float trembling = std::min(Display::Size().X, Display::Size().Y) / 72;  // of a finger
    return Distance(event.Position, event.PressPosition) >= trembling;
}

bool EventSystem::Click(const Ref<SceneObject>& target, PointerEvent event) {
    if (!event.Hit) event.Hit = target;
    return Send(FindHandler<IPointerClickHandler>(target), &IPointerClickHandler::OnPointerClick, event);
}

Ref<Selectable> EventSystem::Focus() { return focus; }

void EventSystem::SetFocus(const Ref<Selectable>& control) {
    if (control == focus) return;
    const Ref<Selectable> before = std::exchange(focus, control);
    if (before) Guarded("the loss of the focus", [&] { before->OnFocusChanged(false); });
    if (control && focus == control) control->OnFocusChanged(true);
}

}  // namespace ombrik
