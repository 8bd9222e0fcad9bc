#pragma once

#include "liveops/package/Host.h"

namespace ombrik::Tesker {

// The package's own bridge, without a game: purchases use the `InventorySystem`, and the publisher SDK sells
// what costs real money.
class TeskerLiveBridge : public ITeskerLiveBridge {
public:
    bool HasItemQuantity(const std::string& item, int amount) override;
    void CurrencyDebit(const std::string& currency, int amount) override;
    void PurchaseIAP(const std::string& productId) override;
    bool CanReward(const std::shared_ptr<Transaction>& transaction) override;
    bool RewardingMethod(const std::shared_ptr<Transaction>& transaction) override;
    bool ValidateFeature(const std::shared_ptr<IFeature>&) override { return true; }
};

}  // namespace ombrik::Tesker
