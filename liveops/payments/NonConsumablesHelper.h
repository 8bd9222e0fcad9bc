#pragma once

#include <functional>
#include <string>
#include <vector>

#include "liveops/offers/Reward.h"

namespace ombrik::Tesker {

// Store products that unlock items for good.
class NonConsumablesHelper {
public:
    using HasItem = std::function<bool(const std::string& item, int amount)>;

    static void Initialize(HasItem hasItem);
    // Gives the items of this product again. Before `Initialize` it returns false, and they are given later.
    static bool TryRestore(const std::string& productId);
    // Whether the player owns any of the items already.
    static bool HasItemPurchased(const std::vector<ItemToQuantity>& items);
    static bool IsItemNonConsumable(const Item* item);
};

}  // namespace ombrik::Tesker
