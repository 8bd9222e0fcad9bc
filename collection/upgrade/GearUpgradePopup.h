#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Gear;

// Where gears get levels and ranks for experience cards.
class GearUpgradePopup : public Popup {
    DESCRIBED_CLASS(GearUpgradePopup, Popup)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onNext,
                    std::function<void()> onPrev);
    void ActivateRankUpModule();
};

}  // namespace ombrik
