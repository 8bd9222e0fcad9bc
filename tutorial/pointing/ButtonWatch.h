#pragma once

#include <memory>

#include "platform/core/Event.h"

namespace ombrik {

class Button;

// Waits until one button is pressed, or can't be pressed any more because it was destroyed or has been hidden
// for a second. Ask it once in each frame.
class ButtonWatch {
public:
    explicit ButtonWatch(Ref<Button> button);
    bool HasClicked() const { return *_hasClicked; }
    bool IsOver();  // pressed or gone

private:
    Ref<Button> _button;
    std::shared_ptr<bool> _hasClicked = std::make_shared<bool>();
    ScopedConnection _click;
    double _lastSeen;
};

}  // namespace ombrik
