/*
 * Carries an offer from trigger to purchase. Each step goes through SetStatus, which lets the
 * feature react first and then tells the listeners. TryTrigger decides whether the offer may open,
 * and Purchase starts a transaction whose end comes back through Follow as a rewarded or failed
 * status. The functions on rewards at the end accept null, so an offer without a reward passes
 * through them.
 */
#include "liveops/offers/Feature.h"

#include <algorithm>

#include "liveops/payments/TransactionRegistry.h"
#include "platform/data/TextCase.h"

namespace ombrik::Tesker {

void Feature::SetStatus(std::string_view status) {
    if (status.empty()) return;
    // Listeners may drop the last other reference to the feature, so this one keeps it alive until
    // they are done.
    const auto self = shared_from_this();
    _statuses.Set(std::string(status), [&](const std::string& told) {
        OnStatus(told);
        StatusChanged.RaiseGuarded("the status of " + Id, told, self);
        // Invalid data is final for listeners: they hear this status and are then disconnected.
        if (told == FeatureStatus::InvalidData) StatusChanged.RemoveAll();
    });
}

void Feature::InvalidateFeature() { SetStatus(FeatureStatus::InvalidData); }

bool Feature::IsDataValid() {
    const auto price = GetPrice();
    return !Triggers.empty() && price && price->IsValid() && AreRewardsValid();
}

bool Feature::AreRewardsValid() {
    const auto reward = GetReward();
    return reward && !reward->Items.empty();
}

bool Feature::ShouldDisplayBadges() { return Visual.DisplayMenuBadge && CanUseBadge(); }

bool Feature::HasTrigger(std::string_view lowerCaseTrigger) const {
    // Only the stored triggers are lowered. "Shop" in the list matches the argument "shop", but an
    // argument "Shop" matches nothing.
    return std::ranges::any_of(Triggers, [&](const auto& each) { return ToLower(each) == lowerCaseTrigger; });
}

bool Feature::TryTrigger(std::string_view trigger, bool force) {
    // Comes before the look at force, so even a forced trigger can't open an offer that is queued
    // or on screen.
    if (Status() == FeatureStatus::InQueue || Status() == FeatureStatus::Shown) return false;
    if (!force && !HasTrigger(trigger)) return false;
    // Set before the status changes, so that listeners can already read which trigger it was.
    LastTrigger = trigger;
    SetStatus(FeatureStatus::TryTrigger);
    // Force skips the conditions as well as the trigger list. A refusal still shows listeners
    // TryTrigger, followed by Idle.
    const bool isTriggered = force || CanUse();
    SetStatus(isTriggered ? FeatureStatus::Triggered : FeatureStatus::Idle);
    return isTriggered;
}

Json::Members Feature::GetContextParameters() {
    const auto reward = GetReward();
    return {{"offer_id", Id},
            {"offer_name", Name},
            {"offer_type", Type},
            {"reward_name", reward ? reward->ToText() : ""},
            {"reward_id", reward ? reward->HashId : ""}};
}

std::shared_ptr<Transaction> Feature::ToTransaction() {
    const auto price = GetPrice();
    const auto reward = GetReward();
    return price && reward ? std::make_shared<Transaction>(Id, price, *reward) : nullptr;
}

void Feature::Purchase() {
    const auto self = shared_from_this();
    SetStatus(FeatureStatus::PurchaseStarted);
    const auto transaction = ToTransaction();
    if (!transaction) return;
    // Linked before the start, so that even a transaction that ends at once is heard.
    LinkTransaction(transaction);
    TransactionRegistry::Start(transaction);
}

void Feature::LinkTransaction(const std::shared_ptr<Transaction>& transaction) {
    Follow(*transaction,
           [this](const Transaction& ended, bool succeeded) { OnTransactionCompleted(ended, succeeded); });
}

void Feature::Follow(Transaction& transaction, std::function<void(const Transaction&, bool)> onCompleted) {
    // Holds the feature weakly, so an open transaction doesn't keep it alive. The lock then holds
    // it during the call, which is why LinkTransaction can capture a plain this.
    transaction.TransactionCompleted.Add(
        [feature = weak_from_this(), onCompleted](auto ended, bool succeeded) {
            if (const auto self = feature.lock()) onCompleted(*ended, succeeded);
        });
}

void Feature::OnTransactionCompleted(const Transaction&, bool succeeded) {
    SetStatus(succeeded ? FeatureStatus::PurchaseRewarded : FeatureStatus::PurchaseFailed);
}

std::vector<ItemToQuantity> Offer::GetAllFeatureItems() {
    std::vector<ItemToQuantity> items;
    AppendItems(Reward, items);
    return items;
}

void Offer::SetupItems(const ItemLookup& find) { Tesker::SetupItems(Reward, find); }

Json::Members Offer::GetContextParameters() {
    auto parameters = Feature::GetContextParameters();
    parameters.emplace_back("feature_id", Id);
    parameters.emplace_back("feature_type", Type);
    return parameters;
}

void SetupItems(const std::shared_ptr<Reward>& reward, const ItemLookup& find) {
    if (!reward) return;
    // An id that the lookup doesn't know may leave a null item in the entry.
    for (auto& entry : reward->Items) entry.Item = find(entry.ItemId);
}

void AppendItems(const std::shared_ptr<Reward>& reward, std::vector<ItemToQuantity>& items) {
    // Appends copies, so items looked up later don't reach a list made before.
    if (reward) items.insert(items.end(), reward->Items.begin(), reward->Items.end());
}

}  // namespace ombrik::Tesker
