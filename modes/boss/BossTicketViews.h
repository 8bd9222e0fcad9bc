#pragma once

#include "framework/popups/APopupOpener.h"
#include "modes/tickets/OutOfTicketPopup.h"
#include "modes/tickets/TicketViews.h"

namespace ombrik {

// Sells boss tickets to a player who has too few for the next fight.
class OutOfBossTicketsPopup : public OutOfTicketPopup {
    DESCRIBED_CLASS(OutOfBossTicketsPopup, OutOfTicketPopup)

protected:
    TicketSubServiceBase& TicketSubService() const override;
};

// The same popup, opened by the button of the ticket counter.
class BossTicketPurchasePopup : public OutOfBossTicketsPopup {
    DESCRIBED_CLASS(BossTicketPurchasePopup, OutOfBossTicketsPopup)
};

class BossTicketPurchasePopupOpener : public ADismissiblePopupOpener<BossTicketPurchasePopup> {
    DESCRIBED_CLASS(BossTicketPurchasePopupOpener, PopupOpener)
};

class CurrencyViewBossTicketFormatter : public CurrencyViewTicketFormatter {
    DESCRIBED_CLASS(CurrencyViewBossTicketFormatter, CurrencyViewTicketFormatter)

protected:
    const TicketSubServiceBase& TicketSubService() const override;
};

// Shows when the next boss tickets are refilled.
class BossModeRestoreTimer : public TicketTimerView {
    DESCRIBED_CLASS(BossModeRestoreTimer, TicketTimerView)

public:
    void OnEnabled() override;
};

}  // namespace ombrik
