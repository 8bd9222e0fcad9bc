#pragma once

#include "framework/popups/APopupOpener.h"

namespace ombrik {

// Tells that the tree has grown, and that its passed steps are given now.
class SkillTreeUpdatePopup : public Popup {
    DESCRIBED_CLASS(SkillTreeUpdatePopup, Popup)

public:
    Event<> ButtonOkClicked;
    void OnOkButtonClicked();
};

// Explains the stats of the tree; the other one goes with its newer look.
class SkillTreeStatsTooltipPopup : public Popup {
    DESCRIBED_CLASS(SkillTreeStatsTooltipPopup, Popup)
};
class SkillTreeStatsTooltipPopupAlt : public Popup {
    DESCRIBED_CLASS(SkillTreeStatsTooltipPopupAlt, Popup)
};

class SkillStatsPopupOpener : public APopupOpener<SkillTreeStatsTooltipPopup> {
    DESCRIBED_CLASS(SkillStatsPopupOpener, PopupOpener)

protected:
    PopupBuilder<SkillTreeStatsTooltipPopup> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};
class SkillStatsAltPopupOpener : public APopupOpener<SkillTreeStatsTooltipPopupAlt> {
    DESCRIBED_CLASS(SkillStatsAltPopupOpener, PopupOpener)

protected:
    PopupBuilder<SkillTreeStatsTooltipPopupAlt> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};

}  // namespace ombrik
