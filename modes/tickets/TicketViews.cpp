/*
 * Writes a ticket count against its limit, and puts the cost of a run in a popup that closes
 * itself.
 */
#include "modes/tickets/TicketViews.h"

#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/currencies/TicketSubServiceBase.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(CurrencyViewTicketFormatter)
DESCRIBE(TicketPlayTransitionPopup, _ticketLoseText, _animDurationInSec)

std::string CurrencyViewTicketFormatter::Format(const std::string& amount) const {
    const auto& tickets = TicketSubService();
    if (tickets.IsFullOfTickets()) return amount;
    return amount + "/" + NumberExtension::Format(tickets.GetMaxTicketsAmount());
}

void TicketPlayTransitionPopup::Initialize(int cost, ItemNames ticket) {
    // A cost of 5 with sprite index 3 gives "-5" followed by sprite 3, drawn at 120% size.
    _ticketLoseText->SetText(
        ombrik::Format("-{0}<size=120%><sprite={1}>", cost, GetWallet()->Get(ticket)->SpriteIndex));
}

void TicketPlayTransitionPopup::OnOpen() {
    // The callback holds a bare this, so it is bound to the popup and must not outlive it.
    Tween::DelayedCall(_animDurationInSec, [this] { Close(); }).BindTo(this);
}

}  // namespace ombrik
