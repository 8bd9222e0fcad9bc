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

// The states of a feature. They are texts, because kinds of features add their own.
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

    // Price and reward may be null while nothing is selected.
    virtual std::shared_ptr<IPrice> GetPrice() = 0;
    virtual std::shared_ptr<Reward> GetReward() = 0;
    virtual std::vector<std::shared_ptr<Reward>> GetRewards() = 0;
    virtual std::vector<ItemToQuantity> GetAllFeatureItems() = 0;
    // Continues a purchase that has begun earlier.
    virtual void LinkTransaction(const std::shared_ptr<Transaction>& transaction) = 0;
    virtual void Purchase() = 0;
};

// One offer, as the service configured it. Popups and receipts share it, since they may outlive a reload.
class IFeature : public virtual IConditionnal, public IPurchasable {
public:
    std::string Name;
    std::string Type;  // "1PO", "2PO", "3PO", "NPO", "SPIN" or "SPIN_SET"
    std::vector<std::string> Triggers;
    int Multiplier = 1;
    std::string Campaign;    // its name; empty for none
    std::string CampaignId;  // set when that campaign has added it
    std::string LastTrigger;
    FeatureVisual Visual;

    virtual const std::string& Status() const = 0;
    // Listeners get the statuses in order: a status that a listener
    // sets is told after all have been told of the present one.
    virtual void SetStatus(std::string_view status) = 0;
    Event<std::string, std::shared_ptr<IFeature>> StatusChanged;

    virtual bool IsDataValid() = 0;
    virtual void InvalidateFeature() = 0;  // also ends all subscriptions
    virtual void SetupItems(const ItemLookup& find) = 0;
    virtual bool ShouldDisplayBadges() = 0;
    virtual bool HasTrigger(std::string_view lowerCaseTrigger) const = 0;
    // Returns whether the feature now is "Triggered". With `force`, triggers and conditions are ignored.
    virtual bool TryTrigger(std::string_view trigger, bool force) = 0;
    // For analytics, in this order.
    virtual Json::Members GetContextParameters() = 0;
};

}  // namespace ombrik::Tesker
