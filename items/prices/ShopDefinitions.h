#pragma once

#include <vector>

#include "items/prices/TransactionSO.h"

namespace ombrik {

// What the shops offer, as content lists it.

// Offers that are shown together, in this order.
class ScriptableBulkSaleCollection : public Asset {
    DESCRIBED_CLASS(ScriptableBulkSaleCollection, Asset)

public:
    std::vector<Ref<TransactionSO>> ShopItemData;
};

// Products for real money that can be bought any number of times.
class ConsumableIAPManagerSO : public Asset {
    DESCRIBED_CLASS(ConsumableIAPManagerSO, Asset)

public:
    std::vector<Ref<TransactionSO>> Transactions;
};

// Packs of coins that are sold for gems.
class ScriptableGemCostData : public Asset {
    DESCRIBED_CLASS(ScriptableGemCostData, Asset)

public:
    int PackWeakCost = 10;
    int SmallBlueCoinsPackCost = 10, LargeBlueCoinsPackCost = 50;
    int SmallGreenCoinsPackCost = 10, LargeGreenCoinsPackCost = 50;
};

}  // namespace ombrik
