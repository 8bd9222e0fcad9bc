#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

enum class GameState;

// Shows the time until the next wave of an endless fight. Hidden outside of combat.
class ATimerView : public Component {
    DESCRIBED_CLASS(ATimerView, Component)

public:
    virtual void UpdateTimer(float percent, float timeRemaining) = 0;
    virtual void OnTimerFinished(int wave) = 0;
    virtual void SetVisible(bool isVisible);

    void OnStateChanged(GameState state);
};

}  // namespace ombrik
