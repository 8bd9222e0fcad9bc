#pragma once

#include <unordered_map>

#include "framework/IService.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/core/Announcement.h"

namespace ombrik {

// The event bus: whoever makes something happen publishes it here, whoever cares subscribes. Delivery is
// synchronous, to the handlers of the event first and then to the global ones, each in the order of
// subscription. A handler may subscribe, unsubscribe and publish. When it fails, the log says so: the other
// handlers and the publisher go on.
class NotificationService : public Service {
    DESCRIBED_CLASS(NotificationService, Service)

public:
    // The payload key that carries the event's name.
    static constexpr const char* NotificationTag = "NotificationEvent";

    // A handler is held once, however often it subscribes. Ignored before the service is initialised.
    template <class T, class Owner>
    void Subscribe(const NotificationEvent& event, T* target, void (Owner::*handler)(NotificationEventData)) {
        if (_isInitialized && !_handlers[&event].Has(target, handler)) _handlers[&event].Add(target, handler);
    }
    // For listeners that are no Objects: until the connection ends.
    Connection Subscribe(const NotificationEvent& event, std::function<void(NotificationEventData)> handler) {
        return _handlers[&event].Add(std::move(handler));
    }
    template <class T, class Owner>
    void UnSubscribe(const NotificationEvent& event, T* target,
                     void (Owner::*handler)(NotificationEventData)) {
        if (_isInitialized) _handlers[&event].Remove(target, handler);
    }
    // Hears every event, also before the service is initialised.
    template <class T, class Owner>
    void SubscribeGlobal(T* target, void (Owner::*handler)(const NotificationEvent&, NotificationEventData)) {
        _globalNotification.Add(target, handler);
    }

    void Notify(const NotificationEvent& event, NotificationEventData data = {});

private:
    std::unordered_map<const NotificationEvent*, Announcement<NotificationEventData>> _handlers;
    Announcement<const NotificationEvent&, NotificationEventData> _globalNotification;
};

// Null where there is none.
Ref<NotificationService> GetNotificationService();

}  // namespace ombrik
