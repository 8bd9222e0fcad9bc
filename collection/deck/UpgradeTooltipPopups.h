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

class UpgradeTooltipPopupOpener : public APopupOpener<UpgradeTooltipPopup> {
    DESCRIBED_CLASS(UpgradeTooltipPopupOpener, APopupOpener<UpgradeTooltipPopup>)
    PopupBuilder<UpgradeTooltipPopup> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};
class UpgradeTooltipGXPPopupOpener : public APopupOpener<UpgradeTooltipPopupGxp> {
    DESCRIBED_CLASS(UpgradeTooltipGXPPopupOpener, APopupOpener<UpgradeTooltipPopupGxp>)
    PopupBuilder<UpgradeTooltipPopupGxp> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};

}  // namespace ombrik
