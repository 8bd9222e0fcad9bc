#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// The settings menu.
class UISettingsMenuController : public Popup {
    DESCRIBED_CLASS(UISettingsMenuController, Popup)

public:
    void Activate(bool isInGame) {}
};

}  // namespace ombrik
