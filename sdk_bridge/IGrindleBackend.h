#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Event.h"
#include "sdk_bridge/GrindleTypes.h"
#include "sdk_bridge/RemoteConfigState.h"

namespace ombrik {

// One record for the analytics service.
struct AnalyticsRecord {
    std::string Kind;  // "game_started", "game_finished", "item_transaction", "custom", "funnel", ...
    std::string Name;
    Json Properties;
    std::vector<AnalyticsProvider> Providers;  // empty: the usual ones
};

struct PurchaseResult {
    ProductReceivedInfo Product;
    std::optional<TeskerPurchaseFailureReason> Failure;
    std::string Description;
    bool IsDeferred = false;
};

// The backend of Grindle: a publisher's SDK, or the local one. Functions with a callback call it in a later
// frame, never during the call.
class IGrindleBackend {
public:
    virtual ~IGrindleBackend() = default;

    virtual void Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) = 0;
    // The remote values for the record class of that name; null if there are none.
    virtual const Json* FindRemoteItem(std::string_view className) const = 0;
    virtual const PlaxonPersistentData& RemoteConfigState() const = 0;
    // Added to requests to the publisher's services.
    virtual std::map<std::string, std::string> RequestParameters() const = 0;
    virtual void Track(const AnalyticsRecord& record) = 0;

    virtual IAPStatus StoreStatus() const = 0;
    virtual std::optional<ProductReceivedInfo> FindProduct(const std::string& productId) const = 0;
    // A purchase stays unfinished, even over restarts, until the game has handled it.
    virtual void Purchase(const Bundle& bundle, std::function<void(PurchaseResult)> onResult) = 0;
    virtual std::vector<ProductReceivedInfo> UnfinishedPurchases() const = 0;
    virtual void FinishPurchase(const std::string& transactionId) = 0;
    // Everything that the player has ever bought, each product once.
    virtual std::vector<ProductReceivedInfo> PurchasedProducts() const = 0;

    virtual bool IsAdAvailable(bool isRewarded) const = 0;
    // False too soon after the last ad.
    virtual bool AreInterstitialDisplayConditionsMet() const { return IsAdAvailable(false); }
    Event<bool> RewardedVideoLoaded;  // raised at each change, with the new availability
    virtual void ShowAd(bool isRewarded, std::function<void()> onShown,
                        std::function<void(bool)> onClosed) = 0;

    virtual void ShowConsentSettings(std::function<void()> onClosed) = 0;
};

}  // namespace ombrik
