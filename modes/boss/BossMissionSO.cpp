#include "modes/boss/BossMissionSO.h"

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

DESCRIBE(BossMissionSO, LevelID, ChapterSettings, IsForeshadowed, MainTroopDisplaySprite)
DESCRIBE(BossMissionSettingsSO, AllBossMissions)

}  // namespace ombrik
