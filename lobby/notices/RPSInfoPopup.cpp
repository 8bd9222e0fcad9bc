/*
 * Describes the popup and the button that opens it.
 */
#include "lobby/notices/RPSInfoPopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RPSInfoPopup)
DESCRIBE(RPSInfoButton)

}  // namespace ombrik
