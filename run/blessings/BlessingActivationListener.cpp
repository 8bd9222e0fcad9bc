/*
 * Raises one of two authored events, depending on whether a blessing of the configured type is
 * running. OnEnabled subscribes to both blessing notifications, then reads the state and raises
 * the matching event at once, so that content starts out right.
 */
#include "run/blessings/BlessingActivationListener.h"

#include "actions/blessings/BlessingsService.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BlessingActivationListener, _blessingType, _onActivated, _onDeactivated)

void BlessingActivationListener::OnEnabled() {
    for (const auto* event : {&NotificationMeta::ActivateBlessing, &NotificationMeta::DeactivateBlessing})
        _blessings.emplace_back(GetNotificationService()->Subscribe(*event, [this](auto&&) {
            if (std::exchange(_isActive, IsRunning()) != _isActive) Tell();
        }));
    _isActive = IsRunning();
    Tell();
}

bool BlessingActivationListener::IsRunning() const {
    // Without the service nothing counts as running, nor does a multiplier of exactly 1.
    const auto service = BaseGameContext::TryGet<BlessingsService>();
    return service && service->GetBlessingIncreaseMultiplier(_blessingType) > 1;
}

}  // namespace ombrik
