#pragma once

#include <vector>

#include "framework/popups/Popup.h"

namespace ombrik {

class Animator;
class PurchaseButton;
class Text;
class TicketSubServiceBase;
class Timer;

// Sells packs of a mode's tickets for gems, so many in a day. Derived classes name the mode.
class OutOfTicketPopup : public Popup {
    DESCRIBED_CLASS(OutOfTicketPopup, Popup)

protected:
    virtual TicketSubServiceBase& TicketSubService() const = 0;

    void OnOpen() override;
    void OnClose() override { _newDay = {}; }

private:
    void BeginDay();
    void InitializeInternal();
    void RefreshCappingText();
    void DisableOffersIfCapped();
    void Purchased(std::size_t pack, bool paid);
    int TicketsIn(std::size_t pack) const;

    std::vector<Ref<PurchaseButton>> _purchaseButtons;  // one for each pack; those without one are hidden
    Ref<Animator> _outOfTicketsAnimator;                // "Trigger" says that the day's tickets are sold
    Ref<Text> _cappingText;
    Color _normalColor{1, 1, 1, 1}, _cappedColor{1, 0, 0, 1};
    ScopedConnection _newDay;
};

// What a pack shows that is larger than the rest of the day's tickets.
class OutOfBossTicketFeedback : public Component {
    DESCRIBED_CLASS(OutOfBossTicketFeedback, Component)

public:
    void Refresh(bool isCapped) const;

private:
    std::vector<Ref<SceneObject>> _objects;
};

}  // namespace ombrik
