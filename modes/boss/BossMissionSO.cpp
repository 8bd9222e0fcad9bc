#include "modes/boss/BossMissionSO.h"

#include <set>

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

DESCRIBE(BossMissionSO, LevelID, ChapterSettings, IsForeshadowed, MainTroopDisplaySprite)
DESCRIBE(BossMissionSettingsSO, AllBossMissions)

void BossMissionSettingsSO::OnLoaded() {
    std::set<std::string> known;
    for (const auto& mission : AllBossMissions) {
        if (!known.insert(mission->LevelID).second)
            throw JsonError("allBossMissions: " + mission->LevelID + " is there twice");
    }
}

}  // namespace ombrik
