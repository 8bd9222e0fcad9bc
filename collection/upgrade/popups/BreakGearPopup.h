/*
 * Declares the confirmation popup, which holds the gear and a listener between Initialize and the
 * tap on the break button.
 */
#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Gear;
class GearView;
class Text;

// Asks before a gear is broken into experience.
class BreakGearPopup : public Popup {
    DESCRIBED_CLASS(BreakGearPopup, Popup)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onBreak);

    void OnCreated() override;

private:
    void BreakGear();

    Ref<GearView> _gearView;
    Ref<Text> _refundQuestion, _refundInfo, _refund;
    Ref<Button> _cancel, _break;
    std::shared_ptr<Gear> _gear;
    // May be empty. Cancelling doesn't run it.
    std::function<void()> _onBreak;
};

}  // namespace ombrik
