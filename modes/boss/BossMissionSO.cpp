#include "modes/boss/BossMissionSO.h"

#include "platform/data/Describe.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

DESCRIBE(BossMissionSO, LevelID, ChapterSettings, IsForeshadowed)
DESCRIBE(BossMissionSettingsSO, AllBossMissions)

}  // namespace ombrik
