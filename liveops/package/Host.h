#pragma once

#include <memory>
#include <string>

namespace ombrik::Tesker {

class IFeature;
class Transaction;

// What offers need of the game that they are sold in.
class ITeskerLiveBridge {
public:
    virtual ~ITeskerLiveBridge() = default;
    virtual bool HasItemQuantity(const std::string& item, int amount) = 0;
    // Only after `HasItemQuantity` has said yes to the same; it is done when this returns.
    virtual void CurrencyDebit(const std::string& currency, int amount) = 0;
    // The store answers later, see `TeskerLivePurchaseManager`.
    virtual void PurchaseIAP(const std::string& productId) = 0;
    // Whether the game can give what the receipt lists: asked before anything is paid.
    virtual bool CanReward(const std::shared_ptr<Transaction>&) { return true; }
    // Gives what the receipt lists; all of it has its items. False when not everything was given.
    virtual bool RewardingMethod(const std::shared_ptr<Transaction>& transaction) = 0;
    // An offer that is refused goes.
    virtual bool ValidateFeature(const std::shared_ptr<IFeature>& feature) = 0;
};

// Puts an offer on the screen. Whoever shows it sets it "Closed" in the end, or no other one follows.
class IUIFactory {
public:
    virtual ~IUIFactory() = default;
    virtual void ShowFeature(const std::shared_ptr<IFeature>& feature) = 0;
};

}  // namespace ombrik::Tesker
