#pragma once

#include "common/names/ItemId.h"
#include "framework/popups/Popup.h"
#include "items/views/CurrencyViews.h"

namespace ombrik {

class Text;
class TicketSubServiceBase;

// Adds the limit to a number of tickets while it is below that: "12/60".
class CurrencyViewTicketFormatter : public CurrencyViewFormatterBase {
    DESCRIBED_CLASS(CurrencyViewTicketFormatter, CurrencyViewFormatterBase)

public:
    std::string Format(const std::string& amount) const override;

protected:
    virtual const TicketSubServiceBase& TicketSubService() const = 0;
};

// Shows for a moment which tickets a run has cost. Whoever opens it starts the run when it closes.
class TicketPlayTransitionPopup : public Popup {
    DESCRIBED_CLASS(TicketPlayTransitionPopup, Popup)

public:
    void Initialize(int cost, ItemNames ticket);

protected:
    void OnOpen() override;

private:
    Ref<Text> _ticketLoseText;
    float _animDurationInSec = 0.5f;
};

}  // namespace ombrik
