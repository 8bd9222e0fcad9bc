#pragma once

#include "framework/popups/APopupOpener.h"

namespace ombrik {

// Explains how gears become stronger.
class UpgradeTooltipPopup : public Popup {
    DESCRIBED_CLASS(UpgradeTooltipPopup, Popup)
};
// The same explanation for players who upgrade gears with experience cards.
class UpgradeTooltipPopupGxp : public Popup {
    DESCRIBED_CLASS(UpgradeTooltipPopupGxp, Popup)
};

class UpgradeTooltipPopupOpener : public ADismissiblePopupOpener<UpgradeTooltipPopup> {
    DESCRIBED_CLASS(UpgradeTooltipPopupOpener, PopupOpener)
};
class UpgradeTooltipGXPPopupOpener : public ADismissiblePopupOpener<UpgradeTooltipPopupGxp> {
    DESCRIBED_CLASS(UpgradeTooltipGXPPopupOpener, PopupOpener)
};

}  // namespace ombrik
