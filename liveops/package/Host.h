#pragma once

#include <memory>
#include <string>

namespace ombrik::Tesker {

class IFeature;
class Transaction;

// What the package needs from the game in which the offers are sold.
class ITeskerLiveBridge {
public:
    virtual ~ITeskerLiveBridge() = default;
    virtual bool HasItemQuantity(const std::string& item, int amount) = 0;
    // Only called after `HasItemQuantity` has returned true for the same amount. The amount is taken during this call.
    virtual void CurrencyDebit(const std::string& currency, int amount) = 0;
    // The store answers later, see `TeskerLivePurchaseManager`.
    virtual void PurchaseIAP(const std::string& productId) = 0;
    // Called before anything is paid: whether the game can give what the receipt lists.
    virtual bool CanReward(const std::shared_ptr<Transaction>&) { return true; }
    // Gives what the receipt lists. All its entries have their items. False if something wasn't given.
    virtual bool RewardingMethod(const std::shared_ptr<Transaction>& transaction) = 0;
    // Offers for which this is false are removed.
    virtual bool ValidateFeature(const std::shared_ptr<IFeature>& feature) = 0;
};

// Shows offers on the screen. Its views have to set the status "Closed" in the end, or no other offer is shown.
class IUIFactory {
public:
    virtual ~IUIFactory() = default;
    virtual void ShowFeature(const std::shared_ptr<IFeature>& feature) = 0;
};

}  // namespace ombrik::Tesker
