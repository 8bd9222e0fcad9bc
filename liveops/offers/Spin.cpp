/*
 * Draws a weighted reward for a wheel and carries it through payment, reroll and reset. The drawn
 * index, the reroll count and the used flag live in Preferences under keys that end with the Id,
 * so wheels with equal Ids would share them. SpinWheel stores an index first; CompleteSpin follows
 * at once, or for PAY_FIRST when the purchase has succeeded. Reroll starts a transaction whose
 * success draws again and completes the spin. A SpinSet hands item setup and validation to its
 * wheels and takes its price from the selected one.
 */
#include "liveops/offers/Spin.h"

#include <algorithm>
#include <cstdint>
#include <numeric>

#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/payments/OneFlush.h"
#include "liveops/payments/TransactionRegistry.h"
#include "platform/core/Error.h"
#include "platform/data/Random.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

namespace {

// Adds in 64 bits, because several large int weights could overflow an int.
std::int64_t SumOf(const std::vector<int>& weights) {
    return std::accumulate(weights.begin(), weights.end(), std::int64_t(0));
}

// Picks a point below the sum and walks through the weights until it falls inside one. With {50,
// 30, 20} and a random 0.6 the point is 60: it passes 50, leaves 10, and 10 < 30 gives index 1. A
// weight of 0 can't be chosen. An empty or all-zero list ends in the error.
int Draw(const std::vector<int>& weights) {
    auto left = static_cast<std::int64_t>(Random::Shared().Double() * static_cast<double>(SumOf(weights)));
    for (std::size_t i = 0; i < weights.size(); ++i) {
        if (left < weights[i]) return static_cast<int>(i);
        left -= weights[i];
    }
    throw InvalidOperationError("Failed to select a reward. Check the probabilities list.");
}

}  // namespace

int Spin::RewardIndex() const {
    const int index = Preferences::GetInt("rewardIndex" + Id, -1);
    // The wheel may have become smaller.
    return index < static_cast<int>(Rewards.size()) ? std::max(index, -1) : -1;
}
int Spin::RerollCount() const { return Preferences::GetInt("rerollCount" + Id, 0); }
bool Spin::SpinUsed() const { return Preferences::GetInt("spinUsed" + Id, 0) == 1; }

std::shared_ptr<Reward> Spin::RewardObtained() const {
    const int index = RewardIndex();
    return index < 0 ? nullptr : Rewards.at(index);
}

// These checks are what Draw and DrawIndex rely on: one weight for each reward, none negative, and
// a sum above 0.
bool Spin::AreRewardsValid() {
    return !Rewards.empty() && Probabilities.size() == Rewards.size() && SumOf(Probabilities) > 0 &&
           std::ranges::none_of(Probabilities, [](int weight) { return weight < 0; }) &&
           std::ranges::all_of(Rewards, [](const auto& reward) { return reward != nullptr; });
}

bool Spin::IsWheelValid() { return SpinPrice && SpinPrice->IsValid() && AreRewardsValid(); }

bool Spin::ShouldDisplayBadges() { return Visual.DisplayMenuBadge && CanUseBadge(ConditionFlags::Spin); }

std::vector<ItemToQuantity> Spin::GetAllFeatureItems() {
    std::vector<ItemToQuantity> items;
    for (const auto& reward : Rewards) AppendItems(reward, items);
    return items;
}

void Spin::SetupItems(const ItemLookup& find) {
    for (const auto& reward : Rewards) Tesker::SetupItems(reward, find);
}

Json::Members Spin::GetContextParameters() {
    auto parameters = Feature::GetContextParameters();
    parameters.emplace_back("feature_id", Id);
    parameters.emplace_back("feature_type", Type);
    return parameters;
}

int Spin::DrawIndex() const {
    const int current = RewardIndex();
    if (current < 0 || TeskerLiveSettings::Load()->DrawMode == DrawMode::Replacement)
        return Draw(Probabilities);
    // Without replacement the current reward gets weight 0 in a copy, so the next draw gives
    // another one. With {50, 30, 20} and current index 0, the draw uses {0, 30, 20}. If no other
    // reward has a weight, the current one stays.
    auto others = Probabilities;
    others.at(current) = 0;
    return SumOf(others) > 0 ? Draw(others) : current;
}

void Spin::SpinWheel() {
    // Keeps the wheel alive to the end of the call, even if a status handler drops the last other
    // reference.
    const auto self = shared_from_this();
    const OneFlush flush;
    Preferences::SetInt("rewardIndex" + Id, DrawIndex());
    if (SpinType == SpinType::PAY_FIRST)
        Purchase();
    else
        CompleteSpin();
}

void Spin::CompleteSpin() {
    Preferences::SetInt("spinUsed" + Id, 1);
    SetStatus(SpinStatus::SpinCompleted);
}

void Spin::Reroll() {
    const auto self = shared_from_this();
    // The empty reward is the mark by which LinkTransaction tells a reroll from a purchase.
    // Linking comes before Start, so that a transaction that ends at once is still noticed.
    const auto transaction = std::make_shared<Transaction>(Id, RerollPrice, Reward());
    LinkTransaction(transaction);
    SetStatus(SpinStatus::RerollStarted);
    TransactionRegistry::Start(transaction);
}

void Spin::LinkTransaction(const std::shared_ptr<Transaction>& transaction) {
    if (transaction->Receipt()->Rewards.empty())
        Follow(*transaction, [this](const Transaction&, bool succeeded) { OnRerollCompleted(succeeded); });
    else
        Feature::LinkTransaction(transaction);
}

void Spin::OnRerollCompleted(bool succeeded) {
    if (!succeeded) return SetStatus(SpinStatus::RerollFailed);
    SetStatus(SpinStatus::RerollPurchased);
    const int count = RerollCount() + 1;
    Preferences::SetInt("rerollCount" + Id, count);
    // Equality reports the limit once: with a limit of 3, at the third paid reroll. A limit of 0
    // isn't met, because the count is at least 1 here.
    if (count == RerollLimit) SetStatus(SpinStatus::SpinLimitedReached);
    Preferences::SetInt("rewardIndex" + Id, DrawIndex());
    CompleteSpin();
}

void Spin::OnTransactionCompleted(const Transaction& transaction, bool succeeded) {
    Feature::OnTransactionCompleted(transaction, succeeded);
    // For SPIN_FIRST the spin was completed before the payment, so there is nothing left to do.
    if (succeeded && SpinType == SpinType::PAY_FIRST) CompleteSpin();
}

void Spin::OnStatus(std::string_view status) {
    if (status == FeatureStatus::PurchaseFailed) SetStatus(FeatureStatus::Idle);
}

void Spin::ResetRerollCount() {
    const OneFlush flush;
    Preferences::SetInt("spinUsed" + Id, 0);
    Preferences::SetInt("rewardIndex" + Id, -1);
    Preferences::SetInt("rerollCount" + Id, 0);
}

std::shared_ptr<IPrice> SpinSet::GetPrice() { return SelectedFeature ? SelectedFeature->SpinPrice : nullptr; }

std::vector<ItemToQuantity> SpinSet::GetAllFeatureItems() {
    std::vector<ItemToQuantity> items;
    // Counts what the wheels have given so far, not all that they could give.
    for (const auto& wheel : Features) AppendItems(wheel->RewardObtained(), items);
    return items;
}

void SpinSet::SetupItems(const ItemLookup& find) {
    for (const auto& wheel : Features) wheel->SetupItems(find);
}

bool SpinSet::IsDataValid() {
    return !Triggers.empty() && !Features.empty() &&
           std::ranges::all_of(Features, [](const auto& wheel) { return wheel && wheel->IsWheelValid(); });
}

void SpinSet::Purchase() { SetStatus(FeatureStatus::PurchaseStarted); }

}  // namespace ombrik::Tesker
