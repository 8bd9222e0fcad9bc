/*
 * Describes the popup without fields of its own; Popup does the work.
 */
#include "actions/perks/PerkSelectionPopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PerkSelectionPopup)

}  // namespace ombrik
