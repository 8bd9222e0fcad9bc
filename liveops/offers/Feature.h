#pragma once

#include "liveops/offers/IFeature.h"

namespace ombrik::Tesker {

// What all kinds of offers share: statuses, triggers, the purchase. Belongs to a shared pointer.
class Feature : public Conditionnal, public IFeature, public std::enable_shared_from_this<Feature> {
public:
    Feature();

    const std::string& Status() const override;
    void SetStatus(std::string_view status) override;
    bool IsDataValid() override;
    void InvalidateFeature() override;
    bool ShouldDisplayBadges() override;
    bool HasTrigger(std::string_view lowerCaseTrigger) const override;
    bool TryTrigger(std::string_view trigger, bool force) override;
    Json::Members GetContextParameters() override;
    void LinkTransaction(const std::shared_ptr<Transaction>& transaction) override;
    void Purchase() override;

protected:
    const std::string& OwnId() const override { return Id; }
    Statuses& StatusesForConditions() override { return StatusChanged; }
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

}  // namespace ombrik::Tesker
