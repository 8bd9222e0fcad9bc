#pragma once

#include "liveops/offers/Feature.h"

namespace ombrik::Tesker {

class ServerNPO;

// Several offers that are shown as one. The player buys the selected one, or all at once.
class FeatureSet : public Feature {
public:
    static constexpr const char* BuyAllSetPurchaseId = "BuyAll";  // for analytics: all bought at once

    std::vector<std::shared_ptr<IFeature>> Features;
    std::shared_ptr<IFeature> SelectedFeature;
    std::shared_ptr<IPrice> BuyAllPrice;  // null: they can't be bought at once

    bool IsDataValid() override;
    virtual bool IsBuyAllPriceValid() const;
    bool IsBuyAllTransactionStarted() const { return _isBuyingAll; }
    std::shared_ptr<IPrice> GetPrice() override;
    std::shared_ptr<Reward> GetReward() override;
    std::vector<std::shared_ptr<Reward>> GetRewards() override;
    std::vector<ItemToQuantity> GetAllFeatureItems() override;
    void SetupItems(const ItemLookup& find) override;
    void Purchase() override;
    virtual void PurchaseAllFeatures();
    // The rewards of all features together; items that stay for good are in it only once. Null without features.
    std::shared_ptr<Reward> CombineFeaturesRewards();

protected:
    std::shared_ptr<Transaction> ToTransaction() override;
    void OnTransactionCompleted(const Transaction& transaction, bool succeeded) override;

    bool _isBuyingAll = false;

private:
    std::shared_ptr<Reward> _combinedReward;
};

// A chained offer: its features are steps that are bought one after the other. The device remembers the step.
class NPO : public FeatureSet {
public:
    bool OnePurchaseOnly = false;
    bool IsChained = false;
    bool IsEndless = false;
    std::shared_ptr<ServerNPO> Server;  // the record from which it was built
    bool HadRecentPurchase = false;
    int CurrentCycle = 1;
    int CurrentStep = 0;  // the one to buy next

    void Initialize();  // call it once, after all members are set
    int ChainStepNumber() const { return CurrentStep + 1; }
    int TotalChainSteps() const { return static_cast<int>(Features.size()); }
    // The preference in which a game can note that the campaign continues with this chain.
    std::string UseCachedNPOForCampaignKey() const { return "useCachedNPOForCampaign_" + Campaign; }
    bool AllPurchased() const { return CurrentStep == 0 && CurrentCycle > 1; }
    std::string CurrentStepPriceType();        // empty while nothing is selected
    std::string GetCurrentStepPriceAtShown();  // selects the current step
    bool IsBuyAllPriceValid() const override;
    void PurchaseAllFeatures() override;
    Json::Members GetContextParameters() override;
    void IncreaseProgression();
    void Save() const;
    void Reset();
    void UpdateCompletion();

protected:
    void OnStatus(std::string_view status) override;
};

}  // namespace ombrik::Tesker
