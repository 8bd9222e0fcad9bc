#include "modes/boss/BossTicketViews.h"

#include "modes/boss/BossModeService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(OutOfBossTicketsPopup)
DESCRIBE(BossTicketPurchasePopup)
DESCRIBE(BossTicketPurchasePopupOpener)
DESCRIBE(CurrencyViewBossTicketFormatter)
DESCRIBE(BossModeRestoreTimer)

TicketSubServiceBase& OutOfBossTicketsPopup::TicketSubService() const {
    return GetBossModeService()->TicketSubService();
}

const TicketSubServiceBase& CurrencyViewBossTicketFormatter::TicketSubService() const {
    return GetBossModeService()->TicketSubService();
}

void BossModeRestoreTimer::OnEnabled() { Initialize(&GetBossModeService()->TicketSubService()); }

}  // namespace ombrik
