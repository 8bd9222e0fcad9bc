#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// Explains the first boss gem that an enemy has dropped. The battle is paused meanwhile.
class ChipDropFtuePopup : public Popup {
    DESCRIBED_CLASS(ChipDropFtuePopup, Popup)

public:
    static void Show();

protected:
    void OnOpen() override;
    void OnClose() override;
};

}  // namespace ombrik
