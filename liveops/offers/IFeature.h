#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "liveops/conditions/Conditionnal.h"
#include "liveops/offers/FeatureVisual.h"
#include "liveops/offers/Reward.h"
#include "liveops/payments/Prices.h"
#include "platform/core/Event.h"
#include "platform/data/Json.h"

namespace ombrik::Tesker {

class Transaction;

// What happens to a feature. Statuses are texts, since kinds of features add their own.
namespace FeatureStatus {
inline constexpr std::string_view InvalidData = "InvalidData", Idle = "Idle", TryTrigger = "TryTrigger",
                                  Triggered = "Triggered", InQueue = "InQueue", Shown = "Shown",
                                  PurchaseStarted = "PurchaseStarted", PurchaseRewarded = "PurchaseRewarded",
                                  PurchaseFailed = "PurchaseFailed", Closed = "Closed";
}
namespace FeatureSetStatus {
inline constexpr std::string_view SubFeaturePurchaseSuccess = "SubFeaturePurchaseSuccess",
                                  SubFeaturePurchaseFailed = "SubFeaturePurchaseFailed";
}
namespace NPOStatus {
inline constexpr std::string_view NPOCompleted = "NPOCompleted";
}
namespace SpinStatus {
inline constexpr std::string_view SpinCompleted = "SpinCompleted", SpinLimitedReached = "SpinLimitedReached",
                                  RerollStarted = "RerollStarted", RerollFailed = "RerollFailed",
                                  RerollPurchased = "RerollPurchased";
}

// Finds a configured item by its id; null when there is none.
using ItemLookup = std::function<std::shared_ptr<Item>(const std::string& id)>;

class IPurchasable {
public:
    virtual ~IPurchasable() = default;

    std::string Id;

    // Price and reward may be null, as long as nothing is selected.
    virtual std::shared_ptr<IPrice> GetPrice() = 0;
    virtual std::shared_ptr<Reward> GetReward() = 0;
    virtual std::vector<std::shared_ptr<Reward>> GetRewards() = 0;
    virtual std::vector<ItemToQuantity> GetAllFeatureItems() = 0;
    // Takes over a purchase that has begun already.
    virtual void LinkTransaction(const std::shared_ptr<Transaction>& transaction) = 0;
    virtual void Purchase() = 0;
};

// One offer, as the service configured it. Shared: popups and receipts outlive a reload.
class IFeature : public virtual IConditionnal, public IPurchasable {
public:
    std::string Name;
    std::string Type;  // "1PO", "2PO", "3PO", "NPO", "SPIN" or "SPIN_SET"
    std::vector<std::string> Triggers;
    int Multiplier = 1;
    std::string Campaign;    // its name; empty for none
    std::string CampaignId;  // once that campaign has taken it
    std::string LastTrigger;
    FeatureVisual Visual;

    virtual const std::string& Status() const = 0;
    // Delivered in order, never nested: what a listener sets is told after all have heard the status before.
    virtual void SetStatus(std::string_view status) = 0;
    Event<std::string, std::shared_ptr<IFeature>> StatusChanged;

    virtual bool IsDataValid() = 0;
    virtual void InvalidateFeature() = 0;  // ends all subscriptions, too
    virtual void SetupItems(const ItemLookup& find) = 0;
    virtual bool ShouldDisplayBadges() = 0;
    virtual bool HasTrigger(std::string_view lowerCaseTrigger) const = 0;
    // Whether it is "Triggered" now. Force asks neither its triggers nor its conditions.
    virtual bool TryTrigger(std::string_view trigger, bool force) = 0;
    // For analytics, in this order.
    virtual Json::Members GetContextParameters() = 0;
};

}  // namespace ombrik::Tesker
