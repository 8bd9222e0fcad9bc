/*
 * Describes the fields of three kinds of shop assets to the data layer; there is no behaviour
 * here.
 */
#include "items/prices/ShopDefinitions.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableBulkSaleCollection, ShopItemData)
DESCRIBE(ConsumableIAPManagerSO, Transactions)
DESCRIBE(ScriptableGemCostData, PackWeakCost, SmallBlueCoinsPackCost, LargeBlueCoinsPackCost,
         SmallGreenCoinsPackCost, LargeGreenCoinsPackCost)

}  // namespace ombrik
