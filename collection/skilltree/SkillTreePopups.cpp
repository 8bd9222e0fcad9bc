/*
 * Describes the tree's popups and openers, and lets the OK button tell its listeners before the
 * popup closes itself.
 */
#include "collection/skilltree/SkillTreePopups.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SkillTreeUpdatePopup, OnOkButtonClicked)
DESCRIBE(SkillTreeStatsTooltipPopup)
DESCRIBE(SkillTreeStatsTooltipPopupAlt)
DESCRIBE(SkillStatsPopupOpener)
DESCRIBE(SkillStatsAltPopupOpener)

void SkillTreeUpdatePopup::OnOkButtonClicked() {
    ButtonOkClicked.Raise();
    Close();
}

}  // namespace ombrik
