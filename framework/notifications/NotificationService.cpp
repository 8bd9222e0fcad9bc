/*
 * Delivers an event to its own handlers, found by the address of the event object, and then to the
 * global ones.
 */
#include "framework/notifications/NotificationService.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(NotificationService)

void NotificationService::Notify(const NotificationEvent& event, NotificationEventData data) {
    // Written before the first handler runs, so that each of them can read it.
    data.SetValue(NotificationTag, event.Name());
    if (const auto found = _handlers.find(&event); found != _handlers.end()) found->second.Raise(data);
    _globalNotification.Raise(event, data);
}

Ref<NotificationService> GetNotificationService() { return BaseGameContext::TryGet<NotificationService>(); }

}  // namespace ombrik
