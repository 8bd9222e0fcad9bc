#pragma once

#include <vector>

#include "platform/core/Event.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class Selectable;

// Brings what the user does to the elements of the UI, at the start of each frame.
class EventSystem {
public:
    // The elements at a point of the screen, of all canvases, the front-most first.
    static std::vector<Ref<SceneObject>> RaycastAll(Vec2 screenPoint);
    // Whether the pointer is over an element: then it is none of the game world's business.
    static bool IsPointerOverUI();

    // Whether the pointer has moved too far since its press to be a tap, be it a drag of something or not.
    static bool HasMoved(const PointerEvent& event);

    // Clicks an element as a pointer would, wherever it is and whatever lies before it. Tells whether
    // somebody took it.
    static bool Click(const Ref<SceneObject>& target, PointerEvent event = {});
    // Raised with what is clicked, before that hears of it.
    static Event<const Ref<SceneObject>&>& Clicking();
    // Whether somebody is answering a click right now.
    static bool IsClicking();

    // The control that keys go to; null for none. A press anywhere else takes the focus away, before that
    // press is answered.
    static Ref<Selectable> Focus();
    static void SetFocus(const Ref<Selectable>& control);
};

}  // namespace ombrik
