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
        GetNotificationService()->Subscribe(*event, this, &BlessingActivationListener::BlessingChanged);
    _isActive = IsRunning();
    Tell();
}

void BlessingActivationListener::OnDisabled() {
    const auto notifications = GetNotificationService();
    if (!notifications) return;
    for (const auto* event : {&NotificationMeta::ActivateBlessing, &NotificationMeta::DeactivateBlessing})
        notifications->UnSubscribe(*event, this, &BlessingActivationListener::BlessingChanged);
}

bool BlessingActivationListener::IsRunning() const {
    const auto service = BaseGameContext::TryGet<BlessingsService>();
    return service && service->GetBlessingIncreaseMultiplier(_blessingType) > 1;
}

void BlessingActivationListener::BlessingChanged(NotificationEventData) {
    if (std::exchange(_isActive, IsRunning()) != _isActive) Tell();
}

}  // namespace ombrik
