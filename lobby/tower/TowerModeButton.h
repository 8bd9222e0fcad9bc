#pragma once

#include "framework/tabs/TabNotifier.h"
#include "liveops/instances/FeatureHandle.h"

namespace ombrik {

class AccessControlButton;
class Button;
class FeatureLocker;
class Text;

// Shows when the tower's event begins or ends.
class TowerTimer : public Component {
    DESCRIBED_CLASS(TowerTimer, Component)

public:
    void Update() override;

private:
    Ref<Text> _timerText;
    Ref<SceneObject> _timerVisualRoot;  // hidden if there is no time to show
};

// The button that opens the tower's page. It is closed between two events, and until the game server has told of one. Its
// access is separate from that of the feature's lock, which would otherwise take the button's change for a reason to
// unlock the feature once more.
class TowerModeButton : public Component {
    DESCRIBED_CLASS(TowerModeButton, Component)

public:
    void EnableButton() { SetActive(true); }
    void DisableButton() { SetActive(false); }

    void OnCreated() override;
    void Update() override;

private:
    void SetActive(bool isActive);
    static void OnTowerModeRequirementsAchieved();

    Ref<AccessControlButton> _accessButton;
    Ref<FeatureLocker> _featureLocker;
    Ref<Button> _button;
    Ref<SceneObject> _closed;  // shown between two events
};

// Shows its badge if the tower has rewards to claim, or if the player can pay for a run.
class TowerTabController : public TabNotifier {
    DESCRIBED_CLASS(TowerTabController, TabNotifier)

public:
    void RefreshNotif();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnAmountChanged(double) { RefreshNotif(); }
    void OnStatusChanged(FeatureStatus) { RefreshNotif(); }
};

}  // namespace ombrik
