#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Gear;

// Asks before a gear is broken into experience.
class BreakGearPopup : public Popup {
    DESCRIBED_CLASS(BreakGearPopup, Popup)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onBreak);
};

}  // namespace ombrik
