#include "progression/battlepass/BattlePassConfig.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TierRewardsData, TierRewards)
DESCRIBE(TrackData, ID, Type, TrackRewards)
DESCRIBE(BattlePassConfig, Tiers, Tracks)
DESCRIBE(MainBattlePassConfig, Tiers, Tracks, GracePeriodSeconds)

}  // namespace ombrik
