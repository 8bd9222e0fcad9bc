#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// The choice of a perk between two fights.
class PerkSelectionPopup : public Popup {
    DESCRIBED_CLASS(PerkSelectionPopup, Popup)

public:
    Event<> PerkSelected;
};

}  // namespace ombrik
