#pragma once

#include "lobby/chests/ScrollableChestMissionPanel.h"

namespace ombrik {

// Compares the power of the player's deck with the power that a mission requires.
class PowerPanelView : public Component {
    DESCRIBED_CLASS(PowerPanelView, Component)

public:
    void Refresh(double targetPower, ScreenUIState state);

private:
    Ref<Text> _powerText;
    Ref<SceneObject> _lowPowerIcon;
    bool _onlyShowTargetPower = false;
    bool _disableWeakFeedbacks = false;
    Color _lowPowerColor;
    float _weakThreshold = 1;  // the deck is weak below this part of the required power
};

}  // namespace ombrik
