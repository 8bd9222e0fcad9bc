#pragma once

#include <vector>

#include "framework/popups/Popup.h"

namespace ombrik {

class Animator;
class PurchaseButton;
class Text;
class TicketSubServiceBase;

// Sells packs of a mode's tickets for gems, up to a number for each day. Derived classes name the mode.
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

    std::vector<Ref<PurchaseButton>> _purchaseButtons;  // one for each pack; the others are hidden
    Ref<Animator> _outOfTicketsAnimator;                // triggered when the day's tickets are sold out
    Ref<Text> _cappingText;
    Color _normalColor{1, 1, 1, 1}, _cappedColor{1, 0, 0, 1};
    ScopedConnection _newDay;
};

// Shown on a pack that has more tickets than may still be bought today.
class OutOfBossTicketFeedback : public Component {
    DESCRIBED_CLASS(OutOfBossTicketFeedback, Component)

public:
    void Refresh(bool isCapped) const;

private:
    std::vector<Ref<SceneObject>> _objects;
};

}  // namespace ombrik
