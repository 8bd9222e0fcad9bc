/*
 * Lists the members through which the record of the season's wave experience is described.
 */
#include "common/config/MainBattlePassRemoteConfig.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MainBattlePassRemoteConfig, BaseWaveXP, StructureMultiplier, MiniBossMultiplier, FinalWaveMultiplier,
         UnlockLevel)

}  // namespace ombrik
