#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// Says that the deck has room for more gears. Whoever asks for it opens the deck when it closes.
class IncompleteDeckPopup : public Popup {
    DESCRIBED_CLASS(IncompleteDeckPopup, Popup)
};

}  // namespace ombrik
