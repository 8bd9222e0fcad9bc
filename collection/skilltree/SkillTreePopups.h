#pragma once

#include "framework/popups/APopupOpener.h"

namespace ombrik {

// Says that the tree has grown, and that the player now gets the steps that he had passed.
class SkillTreeUpdatePopup : public Popup {
    DESCRIBED_CLASS(SkillTreeUpdatePopup, Popup)

public:
    Event<> ButtonOkClicked;
    void OnOkButtonClicked();
};

// Explains the stats of the tree. The second one belongs to the newer look of the tree.
class SkillTreeStatsTooltipPopup : public Popup {
    DESCRIBED_CLASS(SkillTreeStatsTooltipPopup, Popup)
};
class SkillTreeStatsTooltipPopupAlt : public Popup {
    DESCRIBED_CLASS(SkillTreeStatsTooltipPopupAlt, Popup)
};

class SkillStatsPopupOpener : public ADismissiblePopupOpener<SkillTreeStatsTooltipPopup> {
    DESCRIBED_CLASS(SkillStatsPopupOpener, PopupOpener)
};
class SkillStatsAltPopupOpener : public ADismissiblePopupOpener<SkillTreeStatsTooltipPopupAlt> {
    DESCRIBED_CLASS(SkillStatsAltPopupOpener, PopupOpener)
};

}  // namespace ombrik
