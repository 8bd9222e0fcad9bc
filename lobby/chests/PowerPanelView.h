#pragma once

#include "lobby/chests/ScrollableChestMissionPanel.h"

namespace ombrik {

// Compares the power of the player's deck with what a mission asks for.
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
    float _weakThreshold = 1;  // below this part of it the deck is weak
};

}  // namespace ombrik
