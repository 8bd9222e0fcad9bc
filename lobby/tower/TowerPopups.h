#pragma once

#include "framework/popups/APopupOpener.h"
#include "modes/tickets/OutOfTicketPopup.h"
#include "modes/tickets/TicketViews.h"

namespace ombrik {

// Explains the tower on the first visit.
class TowerInfoPopup : public Popup {
    DESCRIBED_CLASS(TowerInfoPopup, Popup)
};

class TowerInfoPopupOpener : public APopupOpener<TowerInfoPopup> {
    DESCRIBED_CLASS(TowerInfoPopupOpener, APopupOpener<TowerInfoPopup>)

protected:
    PopupBuilder<TowerInfoPopup> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};

// Sells tickets for the tower.
class OutOfTowerTicketPopup : public OutOfTicketPopup {
    DESCRIBED_CLASS(OutOfTowerTicketPopup, OutOfTicketPopup)

protected:
    TicketSubServiceBase& TicketSubService() const override;
};

class TowerTicketPurchasePopupOpener : public APopupOpener<OutOfTowerTicketPopup> {
    DESCRIBED_CLASS(TowerTicketPurchasePopupOpener, APopupOpener<OutOfTowerTicketPopup>)

protected:
    PopupBuilder<OutOfTowerTicketPopup> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};

class CurrencyViewTowerTicketFormatter : public CurrencyViewTicketFormatter {
    DESCRIBED_CLASS(CurrencyViewTowerTicketFormatter, CurrencyViewTicketFormatter)

public:
    std::string Format(const std::string& amount) const override;

protected:
    const TicketSubServiceBase& TicketSubService() const override;
};

}  // namespace ombrik
