#pragma once

#include "items/rewards/RewardOptions.h"

namespace ombrik {

// The look of a reward: the item's own, unless an option gives another. The last one of a kind counts.
inline Ref<RaritySO> RarityWith(const RewardOptionList& options, Ref<RaritySO> own) {
    for (const auto& option : options) {
        if (const auto* rarity = dynamic_cast<const RarityOption*>(option.get())) own = rarity->Rarity;
    }
    return own;
}
inline Ref<Sprite> IconWith(const RewardOptionList& options, Ref<Sprite> own) {
    for (const auto& option : options) {
        if (const auto* icon = dynamic_cast<const IconOption*>(option.get())) own = icon->Icon;
    }
    return own;
}

}  // namespace ombrik
