#pragma once

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// What a finger or the mouse does. Places are pixels of the screen.
struct PointerEvent {
    int PointerId = 0;  // the touch
    Vec2 Position;
    Vec2 Delta;          // since the last frame
    Vec2 PressPosition;  // where the touch began
    float Scroll = 0;    // of the wheel; up is positive
    bool IsDragging = false;
    Ref<SceneObject> Hit;      // the front-most element under the pointer
    Ref<SceneObject> Pressed;  // what took the press
    Ref<SceneObject> Dragged;  // what took the drag, once there is one
};

// A component that implements one of these gets the events that concern its object. They go to the front-most
// element under the pointer that is a target, or to the nearest object above it with a component for them;
// all its components that implement the interface are called.

class IPointerDownHandler {
public:
    virtual ~IPointerDownHandler() = default;
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};
// To what took the press, when the touch ends, turns into a drag of something else or slides off what it would
// click. In the last case it may come back, which is a press again.
class IPointerUpHandler {
public:
    virtual ~IPointerUpHandler() = default;
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};
// Pressed and released on the same object; a drag of that object in between does not change it.
class IPointerClickHandler {
public:
    virtual ~IPointerClickHandler() = default;
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};
// The pointer has moved over the object, be it pressed or not.
class IPointerMoveHandler {
public:
    virtual ~IPointerMoveHandler() = default;
    virtual void OnPointerMove(const PointerEvent& event) = 0;
};
class IDragHandler {
public:
    virtual ~IDragHandler() = default;
    // A touch has begun: all that could be dragged by it hear of it. True when it stopped a movement and was
    // meant for nothing else: then it presses nothing.
    virtual bool OnDragPossible(const PointerEvent& event) { return false; }
    // It has moved far enough to be no tap. False leaves the drag to the next object above.
    virtual bool TakesDrag(const PointerEvent& event) const { return true; }
    virtual void OnBeginDrag(const PointerEvent& event) {}
    virtual void OnDrag(const PointerEvent& event) = 0;   // with each movement from then on
    virtual void OnEndDrag(const PointerEvent& event) {}  // after the click that may come of it
};
class IScrollHandler {
public:
    virtual ~IScrollHandler() = default;
    virtual void OnScroll(const PointerEvent& event) = 0;
};

}  // namespace ombrik
