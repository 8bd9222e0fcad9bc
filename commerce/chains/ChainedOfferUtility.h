#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "commerce/chains/ChainedOfferSave.h"
#include "items/prices/ITransaction.h"
#include "liveops/SaveHandler.h"
#include "liveops/offers/FeatureSet.h"

namespace ombrik {

class UIConfig;

// One line of a step's rewards.
struct LiveOpsReward {
    RewardAmountPair Pair;
    std::vector<std::string> Tags;  // the item's tags in the offer

    const Ref<ItemSO>& Reward() const { return Pair.Reward; }
    double Amount() const { return Pair.Amount; }
};

// Translates the offers of the package into what the game pays and gives.
namespace ChainedOfferUtility {

// A chain is only used if the game knows all its prices and rewards, and what was saved of it, and if the player is old
// enough for all that it gives: no step can be left out.
bool CanBePlayed(const Tesker::NPO& chain);
// Whether the lobby shows a button for that chain.
bool ShouldShowButton(Tesker::IFeature& feature);
// Whether the player has reached the level that the feature's tag "AppearAt:chapter|level" names. False without that tag.
bool CheckChapterAndLevel(const Tesker::IFeature* feature);
// Warns of a chain that nobody can see, and of steps that share an id.
void NameMistakes(const Tesker::IFeature& feature);

bool HasTag(const Tesker::IFeature& feature, std::string_view tag);
// The rest of the first tag that begins with the prefix; empty without such a tag.
std::string GetTagValueByPrefix(const std::vector<std::string>& tags, std::string_view prefix);

// Null for a price that the game doesn't know.
std::shared_ptr<ITransaction> ToITransaction(const Tesker::IFeature& offer);
// Leaves out items that the game doesn't know.
std::vector<LiveOpsReward> ToLiveOpsRewards(const std::shared_ptr<Tesker::Reward>& reward);
// One line for each item.
std::vector<LiveOpsReward> SquashRewards(const std::vector<LiveOpsReward>& rewards);

// What the player gets for that step. The last step gives only its first line, the grand prize. Free ones hold nothing useless.
std::vector<LiveOpsReward> GetStepRewards(const Tesker::NPO& chain, int index);
ChainStep ToStep(const Tesker::NPO& chain, int index);
// Empty if the feature is no chain.
std::optional<LiveOpsReward> GetGrandPrize(const std::shared_ptr<Tesker::IFeature>& feature);

Ref<Sprite> GetOfferSprite(const LiveOpsReward& reward, const UIConfig& config);
// "950", "1200+", "12.3K+"
std::string ToRoundedDisplay(double number);

}  // namespace ChainedOfferUtility
}  // namespace ombrik
