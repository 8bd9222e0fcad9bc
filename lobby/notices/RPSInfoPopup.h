#pragma once

#include "framework/popups/APopupOpener.h"

namespace ombrik {

// Explains the classes of units.
class RPSInfoPopup : public Popup {
    DESCRIBED_CLASS(RPSInfoPopup, Popup)
};

class RPSInfoButton : public APopupOpener<RPSInfoPopup> {
    DESCRIBED_CLASS(RPSInfoButton, PopupOpener)

protected:
    PopupBuilder<RPSInfoPopup> CreatePopupBuilder() override;
};

}  // namespace ombrik
