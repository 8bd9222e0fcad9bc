#pragma once

#include "common/haptics/IHapticPlayer.h"

namespace ombrik {

// Switches the device's haptics off for good.
class DisabledHapticPlayer : public IHapticPlayer {
public:
    DisabledHapticPlayer();
    void Play(HapticIntensity) override {}
};

}  // namespace ombrik
