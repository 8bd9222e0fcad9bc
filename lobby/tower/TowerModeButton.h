#pragma once

#include "framework/tabs/TabNotifier.h"
#include "liveops/instances/FeatureHandle.h"

namespace ombrik {

class AccessControlButton;
class Button;
class FeatureLocker;
class Text;

// When the tower's event begins or ends.
class TowerTimer : public Component {
    DESCRIBED_CLASS(TowerTimer, Component)

public:
    void Update() override;

private:
    Ref<Text> _timerText;
    Ref<SceneObject> _timerVisualRoot;  // hidden while there is nothing to tell
};

// The way to the tower's page. Between two events it is closed. It has an access of its own: the feature's lock would take that of
// the whole button for a reason to open the feature once more.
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
    Ref<SceneObject> _closed;  // what is seen between two events
};

// Rewards wait at the tower, or the player can pay a run.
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
