#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// Explains that gears far from a spinner produce less.
class GearPlacementPopup : public Popup {
    DESCRIBED_CLASS(GearPlacementPopup, Popup)

protected:
    void OnOpen() override;
    void OnClose() override;
};

}  // namespace ombrik
