/*
 * Switches the two badges of an upgrade button. UpdateNotificationState turns two conditions into
 * a state, and SetState stores it and shows the matching object.
 */
#include "collection/gears/UpgradeButtonNotification.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(UpgradeButtonNotification, _maximizedNotification, _upgradableNotification)

void UpgradeButtonNotification::SetState(UpgradeNotificationState state) {
    _state = state;
    _maximizedNotification->SetActive(state == UpgradeNotificationState::Maximized);
    _upgradableNotification->SetActive(state == UpgradeNotificationState::Upgradable);
}

// Being maximized wins: with both flags true the button shows the maximized badge, and with
// neither it shows none.
void UpgradeButtonNotification::UpdateNotificationState(bool isMaximized, bool canUpgrade) {
    SetState(isMaximized  ? UpgradeNotificationState::Maximized
             : canUpgrade ? UpgradeNotificationState::Upgradable
                          : UpgradeNotificationState::None);
}

}  // namespace ombrik
