#include "modes/boss/BossUnlockedPopup.h"

#include "modes/boss/BossMissionSO.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(BossUnlockedPopup, _bossImage)
DESCRIBE(BossLevelPopup)
DESCRIBE(TheFactoryBossLevelPopup)

void BossUnlockedPopup::Initialize(const BossMissionSO& mission) {
    _bossImage->SetSprite(mission.MainTroopDisplaySprite);
}

}  // namespace ombrik
