/*
 * Declares the state of an upgrade button's badge and the component that shows it, set either
 * directly or from two conditions.
 */
#pragma once

#include "platform/data/Enumeration.h"
#include "platform/scene/Component.h"

namespace ombrik {

DESCRIBED_ENUM(UpgradeNotificationState, None, Upgradable, Maximized)

// The badge of a button that upgrades something.
class UpgradeButtonNotification : public Component {
    DESCRIBED_CLASS(UpgradeButtonNotification, Component)

public:
    UpgradeNotificationState State() const { return _state; }
    void SetState(UpgradeNotificationState state);
    void UpdateNotificationState(bool isMaximized, bool canUpgrade);

private:
    // Both must be assigned, since SetState uses them without a null check.
    Ref<SceneObject> _maximizedNotification, _upgradableNotification;
    UpgradeNotificationState _state{};
};

}  // namespace ombrik
