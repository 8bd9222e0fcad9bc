#include "lobby/notices/RPSInfoPopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RPSInfoPopup)
DESCRIBE(RPSInfoButton)

PopupBuilder<RPSInfoPopup> RPSInfoButton::CreatePopupBuilder() {
    return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
