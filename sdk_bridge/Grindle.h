#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/IRemoteConfig.h"
#include "platform/core/Event.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

class IGrindleBackend;

// The one entry to the publisher SDK: advertising, purchases, analytics, crash reports, consent and remote
// configuration. Queries answer at once from the SDK's state; actions report later, on the main thread and
// never inside the call. Nothing here raises: a query without an answer gives false, none or a default.
class Grindle {
public:
    // Initialisation begins with the program. The handler is called once; inside the call when that is over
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
    // Offers unfinished purchases to the listeners again: those of this product, or all. Does nothing before
    // the start is over, since all are offered then.
    static void DeliverUnfinished(const std::string& productId = {});
    // Tells all listeners once more of a purchase that the store has finished already, because what it gave has been lost.
    static void DeliverAgain(const std::string& transactionId, const std::string& productId);
    static std::string Version();

    // Remote configuration. Returns a record with its defaults, replaced by the remote values. If these can't
    // be read, that is logged, and the record keeps all defaults.
    static std::unique_ptr<IRemoteConfig> GetItemOrDefault(const Type& type);
    template <class T>
    static std::unique_ptr<T> GetItemOrDefault() {
        return std::unique_ptr<T>(static_cast<T*>(GetItemOrDefault(T::StaticType()).release()));
    }
    // Empty if the remote configuration has no values for the class.
    template <class T>
    static std::unique_ptr<T> GetItem() {
        return HasItem(T::StaticType()) ? GetItemOrDefault<T>() : nullptr;
    }

    // Analytics. Context properties are JSON objects, or null.
    static void OnGameStarted(const GameStartedParameters& parameters);
    static void OnGameFinished(const GameFinishedParameters& parameters);
    static void OnItemTransaction(const ItemTransactionParameters& parameters);
    // Without providers the event goes to the SDK's usual destinations.
    static void TrackCustomEventWithContext(const std::string& eventName,
                                            const Json& eventContextProperties = {},
                                            const std::string& type = {},
                                            const std::vector<AnalyticsProvider>& providers = {});
    static void TrackFunnel(const std::string& funnel, const std::string& step,
                            const Json& contextProperties = {});
    // Added to every later event, until it is set again. An empty text removes it.
    static void AddTANSessionContextParameter(const std::string& key, const Json& value);
    static void OnRewardedVideoButtonShown(const std::string& placement);
    static void LogException(const std::exception& error);

    // Purchases. Every listener (IPurchaseListener, IStoreListener) hears of every result and change of state;
    // one that comes late is told the state, too. A purchase that the game hasn't handled is reported again when
    // the game has started the next time.
    static bool IsIAPEnabled();
    static IAPStatus GetIAPStatus();
    static void RegisterIAPListener(const Ref<Object>& listener);
    static void Purchase(const Bundle& bundle);
    static void RestorePurchases(std::function<void(bool succeeded, std::string message)> callback = nullptr);
    static std::optional<ProductReceivedInfo> GetProduct(const std::string& productId);
    // Empty for an unknown product.
    static std::string GetLocalizedProductPrice(const std::string& productId);

    // Advertising. The callbacks tell whether the reward was earned, or whether an interstitial was shown.
    static bool IsRewardedVideoAvailable();
    static void ShowRewardedVideo(std::function<void(bool)> onCompleted, const std::string& placement = {});
    // The handler gets whether a video is available now, and then each change.
    template <class T, class Owner>
    static void SubscribeOnRewardedVideoLoaded(T* target, void (Owner::*handler)(bool)) {
        const Connection connection = RewardedVideoLoaded().Add(target, handler);
        MainThread::Post([connection, target, handler] {
            if (connection.IsConnected()) (target->*handler)(IsRewardedVideoAvailable());
        });
    }
    template <class T, class Owner>
    static void UnSubscribeOnRewardedVideoLoaded(T* target, void (Owner::*handler)(bool)) {
        RewardedVideoLoaded().Remove(target, handler);
    }
    // A video that was asked for cannot be shown.
    template <class T, class Owner>
    static void SubscribeOnRewardedVideoNotAvailable(T* target, void (Owner::*handler)()) {
        RewardedVideoNotAvailable().Add(target, handler);
    }
    template <class T, class Owner>
    static void UnsubscribeOnRewardedVideoNotAvailable(T* target, void (Owner::*handler)()) {
        RewardedVideoNotAvailable().Remove(target, handler);
    }
    static bool IsInterstitialAvailable();
    static bool AreInterstitialDisplayConditionsMet();
    static void ShowInterstitial(std::function<void(bool)> onCompleted, bool ignoreConditions,
                                 const std::string& interstitialType = {});

    static void ShowGDPRSettings(std::function<void()> onClosed = nullptr);

    // The backend of this facade. By default the local one; another one has to be set before the first use.
    static IGrindleBackend& Backend();
    static void SetBackend(std::unique_ptr<IGrindleBackend> backend);

private:
    static const GrindleInitCallbackResult* InitResult();
    static Event<GrindleInitCallbackResult>& InitFinished();
    static bool HasItem(const Type& type);
    static Event<bool>& RewardedVideoLoaded();
    static Event<>& RewardedVideoNotAvailable();
};

// All products that the player has ever bought, including consumables.
class UserPurchasedProducts {
public:
    static std::vector<ProductReceivedInfo> All();
};

}  // namespace ombrik
