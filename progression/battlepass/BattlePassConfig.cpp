/*
 * Describes the fields of the configuration records and finds the first reason why a configuration
 * can't make a pass.
 */
#include "progression/battlepass/BattlePassConfig.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TierRewardsData, TierRewards)
DESCRIBE(TrackData, ID, Type, TrackRewards)
DESCRIBE(BattlePassConfig, Tiers, Tracks)
DESCRIBE(MainBattlePassConfig, Tiers, Tracks, GracePeriodSeconds)

std::optional<std::string> BattlePassConfig::FindFault() const {
    if (Tiers.empty()) return "it has no tiers";
    // Equal neighbours count as sorted: 0, 10, 10 is accepted, but 0, 10, 5 isn't.
    if (!std::ranges::is_sorted(Tiers)) return "its tiers don't ascend";
    if (Tracks.empty() || Tracks[0].Type != TrackData::Free) return "its first track isn't free";
    return std::nullopt;
}

}  // namespace ombrik
