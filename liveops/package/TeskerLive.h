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

// The one entry to the publisher's offers. Everything that it hands out is made anew by a reload, so ask at each use.
class TeskerLive {
public:
    // Each may be null. Once more it drops all listeners, takes the device's clock unless it is given one, and reloads
    // with the factories of the first time.
    static Task<> Initialize(std::shared_ptr<ITeskerLiveBridge> bridge,
                             std::shared_ptr<IOperatorFactory> operators,
                             std::shared_ptr<IDecoratorFactory> decorators,
                             std::shared_ptr<IUIFactory> uiFactory, std::shared_ptr<IDateTimeProvider> clock);
    static Task<> Reload();

    static bool IsInitialized();
    // The handler is called after each start, and at once when that is over already.
    static Connection SubscribeOnInitFinishedEvent(std::function<void()> handler);

    static std::shared_ptr<Tesker::FeatureClient> FeatureClient();
    static std::shared_ptr<Shop::ShopManager> ShopManager();
    static IBlackboard& GlobalBlackboard();
    static const TeskerLiveSettings& Settings();
};

}  // namespace ombrik::Tesker
