#pragma once

#include <functional>
#include <memory>

#include "platform/core/Event.h"
#include "platform/core/Task.h"

namespace ombrik::Tesker {

class FeatureClient;
class IBlackboard;
class IDateTimeProvider;
class IDecoratorFactory;
class IOperatorFactory;
class ITeskerLiveBridge;
class IUIFactory;
class TeskerLiveSettings;
namespace Shop {
class ShopManager;
}

// The only entry to the publisher's offers. A reload replaces everything that it returns, so ask at each use.
class TeskerLive {
public:
    // Each argument may be null. A second call drops all listeners, uses the device's clock unless it gets
    // one, and reloads with the factories of the first call.
    static Task<> Initialize(std::shared_ptr<ITeskerLiveBridge> bridge,
                             std::shared_ptr<IOperatorFactory> operators,
                             std::shared_ptr<IDecoratorFactory> decorators,
                             std::shared_ptr<IUIFactory> uiFactory, std::shared_ptr<IDateTimeProvider> clock);
    static Task<> Reload();

    static bool IsInitialized();
    // Calls the handler after each start, and at once if the package has started already.
    static Connection SubscribeOnInitFinishedEvent(std::function<void()> handler);

    static std::shared_ptr<Tesker::FeatureClient> FeatureClient();
    static std::shared_ptr<Shop::ShopManager> ShopManager();
    static IBlackboard& GlobalBlackboard();
    static const TeskerLiveSettings& Settings();
};

}  // namespace ombrik::Tesker
