#pragma once

#include "framework/popups/APopupOpener.h"

namespace ombrik {

// Explains the classes of units.
class RPSInfoPopup : public Popup {
    DESCRIBED_CLASS(RPSInfoPopup, Popup)
};

class RPSInfoButton : public ADismissiblePopupOpener<RPSInfoPopup> {
    DESCRIBED_CLASS(RPSInfoButton, PopupOpener)
};

}  // namespace ombrik
