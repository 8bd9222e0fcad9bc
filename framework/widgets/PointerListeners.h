#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

// Lets any UI element be tapped. A drag that ends on it is no tap.
class Clickable : public Component, public IPointerClickHandler {
    DESCRIBED_CLASS(Clickable, Component)

public:
    AuthoredEvent<> Clicked;

    void OnPointerClick(const PointerEvent& event) override {
        if (!event.IsDragging && !EventSystem::HasMoved(event)) Clicked.Raise();
    }
};

// Passes on how an element is dragged.
class UIDragListener : public Component, public IDragHandler {
    DESCRIBED_CLASS(UIDragListener, Component)

public:
    Event<const PointerEvent&> OnBeginDragEvent;
    Event<const PointerEvent&> OnDragEvent;
    Event<const PointerEvent&> OnEndDragEvent;

    void OnBeginDrag(const PointerEvent& event) override { OnBeginDragEvent.Raise(event); }
    void OnDrag(const PointerEvent& event) override { OnDragEvent.Raise(event); }
    void OnEndDrag(const PointerEvent& event) override { OnEndDragEvent.Raise(event); }
};

}  // namespace ombrik
