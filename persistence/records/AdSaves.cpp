/*
 * Registers the described fields of the ad records for reading and writing, with one flag under
 * the name warningShown instead of its member's.
 */
#include "persistence/records/AdSaves.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FullScreenInterstitialSaveData, (IsWarningShown, "warningShown"), IsAdBreakPopUpShown,
         IsPreFsPopUpShown, PreFsPopUpShownTime, AllConditionsSatisfied, NoAdsPurchased)
DESCRIBE(RvPlacementParamsSaveData, Params, Rewards)
DESCRIBE(RvPlacementsSaveData, Placements)
DESCRIBE(RVInfo, Status, Amount)

}  // namespace ombrik
