/*
 * Ties the shared ticket popup and ticket counter to the tower: both ask its mode service for the
 * tickets at each call, and keep no copy.
 */
#include "lobby/tower/TowerPopups.h"

#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerInfoPopup)
DESCRIBE(TowerInfoPopupOpener)
DESCRIBE(OutOfTowerTicketPopup)
DESCRIBE(TowerTicketPurchasePopupOpener)
DESCRIBE(CurrencyViewTowerTicketFormatter)

void OutOfTowerTicketPopup::Update() {
    // Asked at each update, so the popup closes even if the event ends while it is open.
    if (!GetTowerModeService()->IsActive()) Close();
}

TicketSubServiceBase& OutOfTowerTicketPopup::TicketSubService() const {
    return *GetTowerModeService()->TicketSubService();
}

// The counter may be created before the tower's event is known.
std::string CurrencyViewTowerTicketFormatter::Format(const std::string& amount) const {
    return GetTowerModeService()->TicketSubService() ? CurrencyViewTicketFormatter::Format(amount) : amount;
}

// Needs a sub-service that exists; Format tests for it before it calls the base class.
const TicketSubServiceBase& CurrencyViewTowerTicketFormatter::TicketSubService() const {
    return *GetTowerModeService()->TicketSubService();
}

}  // namespace ombrik
