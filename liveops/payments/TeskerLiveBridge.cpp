/*
 * Answers the package's questions about items from the `InventorySystem` and hands store purchases
 * to the publisher SDK. Rewards are checked as a whole before the first one is added.
 */
#include "liveops/payments/TeskerLiveBridge.h"

#include <algorithm>

#include "liveops/payments/InventorySystem.h"
#include "liveops/payments/Transaction.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

bool TeskerLiveBridge::HasItemQuantity(const std::string& item, int amount) {
    return InventorySystem::GetItemAmount(item) >= amount;
}

void TeskerLiveBridge::CurrencyDebit(const std::string& currency, int amount) {
    InventorySystem::RemoveItem(currency, amount);
}

void TeskerLiveBridge::PurchaseIAP(const std::string& productId) { Grindle::Purchase(Bundle(productId)); }

bool TeskerLiveBridge::CanReward(const std::shared_ptr<Transaction>& transaction) {
    // An empty list passes. A reward whose item wasn't looked up fails, which keeps the name
    // access in `RewardingMethod` valid.
    return std::ranges::all_of(transaction->Receipt()->Rewards, [](const ItemToQuantity& reward) {
        return reward.Item && InventorySystem::CanKeep(reward.Item->Name);
    });
}

bool TeskerLiveBridge::RewardingMethod(const std::shared_ptr<Transaction>& transaction) {
    // Checking first means that a refused reward leaves the inventory unchanged.
    if (!transaction || !CanReward(transaction)) return false;
    for (const auto& reward : transaction->Receipt()->Rewards)
        InventorySystem::AddItem(reward.Item->Name, reward.Quantity);
    return true;
}

}  // namespace ombrik::Tesker
