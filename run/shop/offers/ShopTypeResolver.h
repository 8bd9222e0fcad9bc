#pragma once

#include "common/names/ShopType.h"

namespace ombrik {

class InGameShopConfig;

// Tells what kind of shop a visit has, where the configuration plans that for each wave.
class ShopTypeResolver {
public:
    static ShopType Resolve(const InGameShopConfig& config, int level, int wave);
    static bool IsFourSlot(ShopType type) { return type != ShopType::REGULAR && type != ShopType::CLAIM_ALL; }
};

}  // namespace ombrik
