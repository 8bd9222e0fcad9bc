/*
 * Describes two popups and their openers, which list no fields of their own.
 */
#include "collection/deck/UpgradeTooltipPopups.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UpgradeTooltipPopup)
DESCRIBE(UpgradeTooltipPopupGxp)
DESCRIBE(UpgradeTooltipPopupOpener)
DESCRIBE(UpgradeTooltipGXPPopupOpener)

}  // namespace ombrik
