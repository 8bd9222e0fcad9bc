#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "common/IRemoteConfig.h"
#include "platform/core/Event.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

class IGrindleBackend;

// The one entry to the publisher SDK: advertising, purchases, analytics, crash reports, consent and remote
// configuration. Queries answer at once from the SDK's state; actions report later, on the main thread and
// never inside the call. Nothing here raises: a query without an answer gives false, none or a default.
class Grindle {
public:
    // Initialisation, which begins with the program. The handler is called once, at once when it is over
    // already.
    template <class T, class Owner>
    static void SubscribeOnInitFinishedEvent(T* target, void (Owner::*handler)(GrindleInitCallbackResult)) {
        if (const auto* result = InitResult())
            (target->*handler)(*result);
        else
            InitFinished().Add(target, handler);
    }
    template <class T, class Owner>
    static void UnSubscribeOnInitFinishedEvent(T* target, void (Owner::*handler)(GrindleInitCallbackResult)) {
        InitFinished().Remove(target, handler);
    }
    // Start-up is over, and the player can do something.
    static void OnGameInteractable();
    static std::string Version();

    // The record with what the remote configuration says of its class, over the defaults of its constructor.
    // Values that cannot be read are logged, and the whole record keeps its defaults.
    static std::unique_ptr<IRemoteConfig> GetItemOrDefault(const Type& type);

    // Every listener hears of every purchase and every change of the store's state.
    static void RegisterIAPListener(const Ref<Object>& listener);

    // The backend behind the facade; the local one unless another was set before the start.
    static IGrindleBackend& Backend();
    static void SetBackend(std::unique_ptr<IGrindleBackend> backend);

private:
    static const GrindleInitCallbackResult* InitResult();
    static Event<GrindleInitCallbackResult>& InitFinished();
};

}  // namespace ombrik
