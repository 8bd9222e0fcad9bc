#pragma once

#include <memory>

#include "platform/core/Event.h"

namespace ombrik {

class Button;

// Waits for the press of one button, and notices when there will be none: the button was destroyed, or has been hidden for a
// second. Ask it once a frame.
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
