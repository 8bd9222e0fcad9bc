#pragma once

#include <vector>

#include "progression/locks/InfoPopupController.h"

namespace ombrik {

class Gear;
class GearSerializer;

// What an upgrade did to a gear.
struct UpgradeReport {
    std::shared_ptr<ombrik::Gear> Gear;
    std::shared_ptr<GearSerializer> Before;
    double TotalExp = 0;  // that the gear has got
    std::vector<std::shared_ptr<ombrik::Gear>> Eaten;
};

// Shows an upgrade that is saved already: the animation, then the result. `onDone` runs when the player closes that.
template <class Animation, class Result>
void PresentUpgrade(const UpgradeReport& report, std::function<void()> onDone = nullptr) {
    // A hint that is still open would delay these popups.
    while (const auto hint = Popup::TryGetActive<InfoPopupController>()) hint->Close();
    Popup::New<Animation>().OnOpen([=](Animation& popup) { popup.Initialize(report); }).SetPriority(0);
    Popup::New<Result>()
        .OnOpen([=](Result& popup) { popup.Initialize(report); })
        .OnClose([=](Result&) {
            if (onDone) onDone();
        })
        .SetPriority(1)
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
