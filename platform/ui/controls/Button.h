#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

// Something to tap.
//
//     "Button": {"click": "Close"}
class Button : public Selectable, public IPointerClickHandler {
    DESCRIBED_CLASS(Button, Selectable)

public:
    AuthoredEvent<> Clicked;

    // Raises the event, unless the button is off by then.
    void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace ombrik
