/*
 * Remembers the player's tower for an attempt and compares positions with it. The offset is read
 * from the remote configuration once, when the attempt starts, and then used for each comparison.
 */
#include "run/towers/SiegeTowerService.h"

#include "battlefield/units/TroopController.h"
#include "common/RemoteConfigService.h"
#include "common/config/RunContentVariants.h"
#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SiegeTowerService)

void SiegeTowerService::StartAttempt(Ref<TroopController> playerTower) {
    _playerTower = playerTower;
    _towerClampOffset = GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->TowerClampOffset;
}

bool SiegeTowerService::IsBehindPlayerTower(float x) const {
    // With the tower at 10 and an offset of 2 the limit is 12: 11.9 lies behind it, 12 doesn't.
    return _playerTower && x < _playerTower->Owner()->Position().X + _towerClampOffset;
}

Ref<SiegeTowerService> GetSiegeTowerService() { return BaseGameContext::Get<SiegeTowerService>(); }

}  // namespace ombrik
