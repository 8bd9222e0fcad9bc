/*
 * Fits the shared popups and ticket views to the tower. The openers only name the popup that they
 * open, while the ticket classes override TicketSubService to point their base class to the
 * tower's tickets.
 */
#pragma once

#include "framework/popups/APopupOpener.h"
#include "modes/tickets/OutOfTicketPopup.h"
#include "modes/tickets/TicketViews.h"

namespace ombrik {

// Explains the tower on the first visit.
class TowerInfoPopup : public Popup {
    DESCRIBED_CLASS(TowerInfoPopup, Popup)
};

class TowerInfoPopupOpener : public ADismissiblePopupOpener<TowerInfoPopup> {
    DESCRIBED_CLASS(TowerInfoPopupOpener, PopupOpener)
};

// Sells tickets for the tower while its event runs.
class OutOfTowerTicketPopup : public OutOfTicketPopup {
    DESCRIBED_CLASS(OutOfTowerTicketPopup, OutOfTicketPopup)

public:
    void Update() override;

protected:
    // Returns a reference, so the tower must have its sub-service by the time this is called.
    TicketSubServiceBase& TicketSubService() const override;
};

class TowerTicketPurchasePopupOpener : public ADismissiblePopupOpener<OutOfTowerTicketPopup> {
    DESCRIBED_CLASS(TowerTicketPurchasePopupOpener, PopupOpener)
};

class CurrencyViewTowerTicketFormatter : public CurrencyViewTicketFormatter {
    DESCRIBED_CLASS(CurrencyViewTowerTicketFormatter, CurrencyViewTicketFormatter)

public:
    // Gives the amount back unchanged as long as the tower has no ticket sub-service.
    std::string Format(const std::string& amount) const override;

protected:
    const TicketSubServiceBase& TicketSubService() const override;
};

}  // namespace ombrik
