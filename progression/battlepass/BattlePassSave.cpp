/*
 * Describes the fields of the saves of both passes and looks up bought tracks.
 */
#include "progression/battlepass/BattlePassSave.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TrackRange, Start, End)
DESCRIBE(BattlePassSave, FirstTime, TrackRanges, PurchasedTracks)
DESCRIBE(MainBattlePassSave, Inner, AccumulatedXP, PendingRewards)
DESCRIBE(TowerBattlePassSave, Inner, PendingRewards, HasEnded)

bool BattlePassSave::HasBought(const std::string& trackId) const {
    // The ID has to match exactly; with an empty list nothing is bought.
    return std::ranges::find(PurchasedTracks, trackId) != PurchasedTracks.end();
}

}  // namespace ombrik
