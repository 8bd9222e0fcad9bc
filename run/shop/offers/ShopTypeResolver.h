#pragma once

#include "common/names/ShopType.h"

namespace ombrik {

class InGameShopConfig;

// Chooses the type of the shop for each visit, if the configuration sets one for each wave.
class ShopTypeResolver {
public:
    static ShopType Resolve(const InGameShopConfig& config, int level, int wave);
    static bool IsFourSlot(ShopType type) { return type != ShopType::REGULAR && type != ShopType::CLAIM_ALL; }
};

}  // namespace ombrik
