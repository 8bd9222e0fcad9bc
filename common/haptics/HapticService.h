#pragma once

#include "common/haptics/IHapticPlayer.h"

namespace ombrik {

// Where the game asks for a vibration. In this build the player is the disabled one, so nothing is ever felt;
// the switch of the settings is kept all the same.
class HapticService {
public:
    static void Play(HapticIntensity intensity);

    static bool Enabled();
    static void SetEnabled(bool enabled);
};

}  // namespace ombrik
