#pragma once

#include "liveops/offers/IFeature.h"
#include "liveops/payments/StateQueue.h"

namespace ombrik::Tesker {

// What all kinds of offers share: statuses, triggers and the purchase. Create it only with std::make_shared.
class Feature : public Conditionnal, public IFeature, public std::enable_shared_from_this<Feature> {
public:
    const std::string& Status() const override { return _statuses.Current(); }
    void SetStatus(std::string_view status) override;
    bool IsDataValid() override;
    void InvalidateFeature() override;
    bool ShouldDisplayBadges() override;
    // A badge may be shown even when the offer itself may not open by itself again so soon.
    bool CanUseBadge(ConditionFlags ignored = ConditionFlags::None) {
        return CanUse(ignored | ConditionFlags::Frequency);
    }
    bool HasTrigger(std::string_view lowerCaseTrigger) const override;
    bool TryTrigger(std::string_view trigger, bool force) override;
    Json::Members GetContextParameters() override;
    void LinkTransaction(const std::shared_ptr<Transaction>& transaction) override;
    void Purchase() override;

protected:
    virtual bool AreRewardsValid();
    // For the feature's own reaction to a status, before others are told of it.
    virtual void OnStatus(std::string_view) {}
    // The purchase of this feature, before it has begun. Null when it has no price or no reward.
    virtual std::shared_ptr<Transaction> ToTransaction();
    virtual void OnTransactionCompleted(const Transaction& transaction, bool succeeded);
    // Calls `onCompleted` at the end of the purchase, if the feature still exists.
    void Follow(Transaction& transaction,
                std::function<void(const Transaction&, bool succeeded)> onCompleted);

    const std::string& OwnId() const override { return Id; }
    Statuses& StatusesForConditions() override { return StatusChanged; }

private:
    StateQueue<std::string> _statuses{std::string(FeatureStatus::Idle)};
};

// A single offer, "1PO".
class Offer : public Feature {
public:
    std::shared_ptr<IPrice> GetPrice() override { return Price; }
    std::shared_ptr<Tesker::Reward> GetReward() override { return Reward; }
    std::vector<std::shared_ptr<Tesker::Reward>> GetRewards() override { return {Reward}; }
    std::vector<ItemToQuantity> GetAllFeatureItems() override;
    void SetupItems(const ItemLookup& find) override;
    Json::Members GetContextParameters() override;

    std::shared_ptr<Tesker::Reward> Reward;
    std::shared_ptr<IPrice> Price;
};

// Looks up the item of each entry in the reward, which may be null.
void SetupItems(const std::shared_ptr<Reward>& reward, const ItemLookup& find);
// Adds the entries of a reward, which may be null, to a list.
void AppendItems(const std::shared_ptr<Reward>& reward, std::vector<ItemToQuantity>& items);

}  // namespace ombrik::Tesker
