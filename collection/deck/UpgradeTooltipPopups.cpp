#include "collection/deck/UpgradeTooltipPopups.h"

#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(UpgradeTooltipPopup)
DESCRIBE(UpgradeTooltipPopupGxp)
DESCRIBE(UpgradeTooltipPopupOpener)
DESCRIBE(UpgradeTooltipGXPPopupOpener)

}  // namespace ombrik
