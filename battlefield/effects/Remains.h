#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

enum class GameState;

// What is left of a building or a boss. It lies on the battlefield until the fight is over, and goes once the field is out
// of sight.
class Remains : public Component {
    DESCRIBED_CLASS(Remains, Component)

public:
    // How long it falls, in seconds of real time.
    static constexpr float FallSeconds = 1.2f;
    // Whatever celebrates waits so long, and everybody sees what falls. 0 if nothing great has fallen in this fight, and
    // always without a display.
    static float SecondsToWatch();

    void OnFirstFrame() override;

private:
    void OnStateChanged(GameState state);
};

}  // namespace ombrik
