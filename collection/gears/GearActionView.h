#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AccessControlButton;
class Button;
class GearView;
class RectTransform;

// What can be done with a gear: a panel that opens on its card.
class GearActionView : public Component {
    DESCRIBED_CLASS(GearActionView, Component)

public:
    enum Actions { UpgradeAction = 1, RemoveAction = 2, AddAction = 4 };

    // The panel's upgrade button opens the large card, which offers the same actions.
    void Open(int actions);
    void Close();
    bool IsOpen() const { return _isOpen; }
    void SetBreakButtonActive(bool on);
    float Height() const;

    Ref<GearView> View;
    Ref<AccessControlButton> Upgrade, Add, Break;
    Ref<Button> Remove;
    Ref<SceneObject> NotifUpgrade;
    Event<> onClose;

private:
    void ShowWhatIsLeft() const;
    void ShowCard();

    Ref<RectTransform> _panel;
    float _panelSizeWithBreakButton = 0, _panelSizeWithoutBreakButton = 0;
    bool _isOpen = false;
};

}  // namespace ombrik
