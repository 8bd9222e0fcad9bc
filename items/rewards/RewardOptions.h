/*
 * Holds the extras that travel with a reward besides its item and amount. A list can mix options
 * of different classes, and TryGetOption picks one out by its class. The lists hold shared
 * pointers, so a copied list still refers to the same option objects, and a change to one shows in
 * both.
 */
#pragma once

#include <memory>
#include <vector>

#include "items/RaritySO.h"

namespace ombrik {

// Belongs to a reward, and changes how that is granted and shown.
class IRewardOption : public Described {
    DESCRIBED_CLASS(IRewardOption, Described)
};
class RarityOption : public IRewardOption {
    DESCRIBED_CLASS(RarityOption, IRewardOption)
public:
    RarityOption() = default;
    explicit RarityOption(Ref<RaritySO> rarity) : Rarity(std::move(rarity)) {}
    Ref<RaritySO> Rarity;
};
class IconOption : public IRewardOption {
    DESCRIBED_CLASS(IconOption, IRewardOption)
public:
    IconOption() = default;
    explicit IconOption(Ref<Sprite> icon) : Icon(std::move(icon)) {}
    Ref<Sprite> Icon;
};
class RankOption : public IRewardOption {
    DESCRIBED_CLASS(RankOption, IRewardOption)
public:
    RankOption() = default;
    explicit RankOption(int rank) : Rank(rank) {}
    int Rank = 0;
};
using RewardOptionList = std::vector<std::shared_ptr<IRewardOption>>;

// Short for lists of one: RewardOptions::Rank(2).
namespace RewardOptions {
inline RewardOptionList Rarity(Ref<RaritySO> rarity) {
    return {std::make_shared<RarityOption>(std::move(rarity))};
}
RewardOptionList Rarity(int order);
inline RewardOptionList Icon(Ref<Sprite> icon) { return {std::make_shared<IconOption>(std::move(icon))}; }
inline RewardOptionList Rank(int rank) { return {std::make_shared<RankOption>(rank)}; }
}  // namespace RewardOptions

// The first option of that class, or null.
template <class Option>
std::shared_ptr<Option> TryGetOption(const RewardOptionList& options) {
    // A subclass of Option matches too, and an empty entry is passed over, because casting null
    // gives null. RarityWith and IconWith take the last match instead, so with two options of one
    // class the order in the list decides which one each function uses.
    for (const auto& option : options) {
        if (auto found = std::dynamic_pointer_cast<Option>(option)) return found;
    }
    return nullptr;
}

}  // namespace ombrik
