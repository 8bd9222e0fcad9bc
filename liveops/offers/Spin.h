#pragma once

#include "liveops/offers/Feature.h"
#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

// SPIN_FIRST: the wheel turns, and the player pays for the result. PAY_FIRST: the player pays, and the wheel turns.
DESCRIBED_ENUM(SpinType, SPIN_FIRST, PAY_FIRST)

// A wheel of fortune. The device stores the result.
class Spin : public Feature {
public:
    std::vector<int> Probabilities;  // weights, one for each reward
    std::vector<std::shared_ptr<Reward>> Rewards;
    ombrik::Tesker::SpinType SpinType = ombrik::Tesker::SpinType::SPIN_FIRST;
    int RerollLimit = 0;
    std::shared_ptr<IPrice> SpinPrice;
    std::shared_ptr<IPrice> RerollPrice;

    int RewardIndex() const;  // -1 before the first draw
    int RerollCount() const;
    bool SpinUsed() const;
    std::shared_ptr<Reward> RewardObtained() const;  // null before the first draw
    void SpinWheel();
    void Reroll();
    void ResetRerollCount();

    std::shared_ptr<IPrice> GetPrice() override { return SpinPrice; }
    std::shared_ptr<Reward> GetReward() override { return RewardObtained(); }
    std::vector<std::shared_ptr<Reward>> GetRewards() override { return Rewards; }
    std::vector<ItemToQuantity> GetAllFeatureItems() override;
    void SetupItems(const ItemLookup& find) override;
    Json::Members GetContextParameters() override;
    bool IsWheelValid();  // checks price and rewards, but not the triggers
    bool ShouldDisplayBadges() override;
    // A purchase without rewards is a reroll.
    void LinkTransaction(const std::shared_ptr<Transaction>& transaction) override;

protected:
    bool AreRewardsValid() override;
    void OnStatus(std::string_view status) override;
    void OnTransactionCompleted(const Transaction& transaction, bool succeeded) override;

private:
    int DrawIndex() const;
    void CompleteSpin();
    void OnRerollCompleted(bool succeeded);
};

// Several wheels.
class SpinSet : public Feature {
public:
    std::vector<std::shared_ptr<Spin>> Features;
    std::shared_ptr<Spin> SelectedFeature;

    std::shared_ptr<IPrice> GetPrice() override;
    std::shared_ptr<Reward> GetReward() override { return nullptr; }
    std::vector<std::shared_ptr<Reward>> GetRewards() override { return {}; }
    std::vector<ItemToQuantity> GetAllFeatureItems() override;
    void SetupItems(const ItemLookup& find) override;
    bool IsDataValid() override;
    void Purchase() override;
};

}  // namespace ombrik::Tesker
