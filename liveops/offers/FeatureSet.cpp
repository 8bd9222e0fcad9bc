/*
 * Sells several features as one offer, either the selected one or all together, and keeps the
 * progress of chains. A purchase builds a transaction, links it to the set and starts it; its
 * result arrives in OnTransactionCompleted, which turns it into statuses. NPO::OnStatus reacts to
 * these by moving the chain on, completing it or going back to Idle. SelectedFeature and
 * _isBuyingAll are shared by all these steps, so the order in which they are set and cleared
 * matters.
 */
#include "liveops/offers/FeatureSet.h"

#include <algorithm>
#include <map>

#include "liveops/payments/NonConsumablesHelper.h"
#include "liveops/payments/TransactionRegistry.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

bool FeatureSet::IsDataValid() {
    // A null feature makes the whole set invalid, but an empty list of features passes.
    return !Triggers.empty() && IsBuyAllPriceValid() &&
           std::ranges::all_of(Features, [](const auto& each) { return each && each->IsDataValid(); });
}

bool FeatureSet::IsBuyAllPriceValid() const { return !BuyAllPrice || BuyAllPrice->IsValid(); }

std::shared_ptr<IPrice> FeatureSet::GetPrice() {
    return SelectedFeature ? SelectedFeature->GetPrice() : nullptr;
}

std::shared_ptr<Reward> FeatureSet::GetReward() {
    if (_isBuyingAll) return CombineFeaturesRewards();
    return SelectedFeature ? SelectedFeature->GetReward() : nullptr;
}

std::vector<std::shared_ptr<Reward>> FeatureSet::GetRewards() {
    std::vector<std::shared_ptr<Reward>> rewards;
    for (const auto& feature : Features) {
        for (auto& reward : feature->GetRewards()) rewards.push_back(std::move(reward));
    }
    return rewards;
}

std::vector<ItemToQuantity> FeatureSet::GetAllFeatureItems() {
    std::vector<ItemToQuantity> items;
    for (const auto& feature : Features) AppendItems(feature->GetReward(), items);
    return items;
}

void FeatureSet::SetupItems(const ItemLookup& find) {
    for (const auto& feature : Features) feature->SetupItems(find);
}

std::shared_ptr<Transaction> FeatureSet::ToTransaction() {
    const auto reward = SelectedFeature->GetReward();
    // Carries the id of the selected feature, not of the set, which is how OnTransactionCompleted
    // tells the two purchases apart. The caller must have checked that a feature is selected.
    return std::make_shared<Transaction>(SelectedFeature->Id, GetPrice(), reward ? *reward : Reward());
}

void FeatureSet::Purchase() {
    // Keeps the set alive to the end of the method, even if a listener drops the last other
    // reference.
    const auto self = shared_from_this();
    _isBuyingAll = false;
    if (!SelectedFeature) {
        Log::Error("Could not purchase NPO feature set \"" + Name +
                   "\" because no feature is selected. Please fill in the \"SelectedFeature\" field before "
                   "calling this "
                   "method.");
        return;
    }
    const auto transaction = ToTransaction();  // first, since a listener may select another feature
    SelectedFeature->SetStatus(FeatureStatus::PurchaseStarted);
    SetStatus(FeatureStatus::PurchaseStarted);
    LinkTransaction(transaction);
    TransactionRegistry::Start(transaction);
}

void FeatureSet::PurchaseAllFeatures() {
    const auto self = shared_from_this();
    if (!BuyAllPrice) {
        Log::Warning("Could not buy all the features of the set " + Name +
                     " because there is no price defined for that.");
        return;
    }
    const auto reward = CombineFeaturesRewards();
    if (!reward) return;
    // The set's own id marks this as a purchase of everything.
    const auto transaction = std::make_shared<Transaction>(Id, BuyAllPrice, *reward);
    // Set before the status changes, so that listeners who ask for the reward or the analytics
    // parameters get those of the whole set.
    _isBuyingAll = true;
    LinkTransaction(transaction);
    SetStatus(FeatureStatus::PurchaseStarted);
    TransactionRegistry::Start(transaction);
}

std::shared_ptr<Reward> FeatureSet::CombineFeaturesRewards() {
    // Built once and then shared, so later changes to Features or their rewards do not show up in
    // it.
    if (_combinedReward) return _combinedReward;
    if (Features.empty()) {
        Log::Warning("No features available to combine rewards");
        return nullptr;
    }
    _combinedReward = std::make_shared<Reward>();
    _combinedReward->HashId = BuyAllSetPurchaseId + ("_" + Id);
    // Maps an item id to its index in the combined list, which keeps the order of first
    // appearance. Rewards of 2 A, 1 B and 3 A give 5 A and 1 B; if A stays for good, its first
    // entry remains at 2.
    std::map<std::string, std::size_t> places;
    for (const auto& entry : GetAllFeatureItems()) {
        auto& items = _combinedReward->Items;
        const auto [place, isNew] = places.try_emplace(entry.ItemId, items.size());
        if (isNew)
            items.push_back(entry);
        else if (!NonConsumablesHelper::IsItemNonConsumable(items[place->second].Item.get()))
            items[place->second].Quantity = ToInt(double(items[place->second].Quantity) + entry.Quantity);
    }
    return _combinedReward;
}

void FeatureSet::OnTransactionCompleted(const Transaction& transaction, bool succeeded) {
    // A purchase of everything at once has the set's own id. This also holds for a purchase of an earlier start.
    _isBuyingAll = transaction.Receipt()->PurchaseId == Id;
    // The selected feature is told before the set, since the set's status can lead an NPO to Idle,
    // which clears the selection. Nothing may be selected when everything was bought at once.
    if (SelectedFeature)
        SelectedFeature->SetStatus(succeeded ? FeatureStatus::PurchaseRewarded
                                             : FeatureStatus::PurchaseFailed);
    SetStatus(succeeded ? FeatureSetStatus::SubFeaturePurchaseSuccess
                        : FeatureSetStatus::SubFeaturePurchaseFailed);
}

void NPO::Initialize() {
    // Without saved values a chain begins at step 0 of cycle 1.
    CurrentStep = Preferences::GetInt("currentStep" + Id, 0);
    CurrentCycle = Preferences::GetInt("cycleCount" + Id, 1);
    // The service may have made the chain shorter.
    if (CurrentStep < 0 || CurrentStep >= TotalChainSteps()) CurrentStep = 0;
    // Steps take over the triggers of the set and lose their own.
    for (const auto& feature : Features) feature->Triggers = Triggers;
}

std::string NPO::CurrentStepPriceType() {
    const auto price = GetPrice();
    return price ? price->Type : "";
}

std::string NPO::GetCurrentStepPriceAtShown() {
    if (Features.empty()) return "";
    // The check for an empty list above matters, because at() throws for an index out of range.
    SelectedFeature = Features.at(CurrentStep);
    return CurrentStepPriceType();
}

bool NPO::IsBuyAllPriceValid() const {
    // An endless chain has no last step, so a price for buying everything makes its data invalid.
    return !(BuyAllPrice && IsEndless) && FeatureSet::IsBuyAllPriceValid();
}

void NPO::PurchaseAllFeatures() {
    if (IsEndless)
        Log::Warning("Try to BuyAll an endless chained offer. That's not possible.");
    else
        FeatureSet::PurchaseAllFeatures();
}

Json::Members NPO::GetContextParameters() {
    auto parameters = Feature::GetContextParameters();
    const auto selected = [&](const std::string& value) -> Json {
        if (_isBuyingAll) return BuyAllSetPurchaseId;
        return SelectedFeature ? Json(value) : Json();
    };
    // Falls back to the set itself only to have something to refer to; without a selection, the
    // lambda returns an empty Json instead of its values, or the "BuyAll" text when everything is
    // being bought.
    const IFeature& feature = SelectedFeature ? *SelectedFeature : *this;
    parameters.emplace_back("feature_id", selected(feature.Id));
    parameters.emplace_back("feature_type", selected(feature.Type));
    parameters.emplace_back("feature_name", selected(feature.Visual.Title));
    if (Type == "NPO") {
        parameters.emplace_back("endless_offer_cycle_count", IsEndless ? Json(CurrentCycle) : Json());
        parameters.emplace_back("offer_step_number", ChainStepNumber());
    }
    return parameters;
}

void NPO::OnStatus(std::string_view status) {
    if (status == FeatureStatus::Idle) {
        SelectedFeature = nullptr;
        _isBuyingAll = false;
    } else if (status == FeatureStatus::Shown) {
        HadRecentPurchase = false;
    } else if (status == FeatureStatus::PurchaseStarted) {
        HadRecentPurchase = true;
    } else if (status == FeatureSetStatus::SubFeaturePurchaseFailed) {
        // Idle also clears the selection and _isBuyingAll, so a step has to be selected again
        // before the next try.
        SetStatus(FeatureStatus::Idle);
    } else if (status == FeatureSetStatus::SubFeaturePurchaseSuccess) {
        if (_isBuyingAll) {
            SetStatus(IsEndless ? FeatureStatus::Idle : NPOStatus::NPOCompleted);
        } else if (IsChained) {
            IncreaseProgression();
            UpdateCompletion();
        } else {
            SetStatus(NPOStatus::NPOCompleted);
        }
    }
}

void NPO::IncreaseProgression() {
    // Steps count from 0. In a chain of three, buying step 2 raises CurrentStep to 3, so the cycle
    // goes from 1 to 2 and the step back to 0. The cycle also rises for chains that are not
    // endless, and AllPurchased relies on that.
    if (++CurrentStep >= TotalChainSteps()) {
        ++CurrentCycle;
        CurrentStep = 0;
        SetStatus(IsEndless ? FeatureStatus::Idle : NPOStatus::NPOCompleted);
    }
    Save();
}

void NPO::Save() const {
    Preferences::SetInt("currentStep" + Id, CurrentStep);
    Preferences::SetInt("cycleCount" + Id, CurrentCycle);
}

void NPO::Reset() {
    // Deletes only the saved values; CurrentStep and CurrentCycle keep theirs until Initialize
    // reads the defaults.
    Preferences::Delete("currentStep" + Id);
    Preferences::Delete("cycleCount" + Id);
}

void NPO::UpdateCompletion() {
    if (!IsEndless && OnePurchaseOnly) HadRecentPurchase = false;
}

}  // namespace ombrik::Tesker
