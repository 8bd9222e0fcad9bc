#pragma once

#include <vector>

#include "common/haptics/IHapticPlayer.h"
#include "platform/core/Event.h"

namespace ombrik {

// Plays the device's own patterns, except while an ad covers the game.
class DefaultHapticPlayer : public IHapticPlayer {
public:
    DefaultHapticPlayer();
    void Play(HapticIntensity intensity) override;

private:
    std::vector<ScopedConnection> _connections;
};

}  // namespace ombrik
