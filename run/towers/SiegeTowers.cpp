/*
 * Creates the two towers of a run beside the camera's tracking object and removes them again.
 * Spawn clears away an earlier pair first, so calling it again replaces the towers instead of
 * adding more. Removal also ends the attempt in the tower service.
 */
#include "run/towers/SiegeTowers.h"

#include "battlefield/structures/SiegeTowerService.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

DESCRIBE(HeroBuildingSettings, SiegeTowerPlayerPrefab, SiegeTowerEnemyPrefab)

bool DoSiegeTowersFight() { return GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable; }

namespace {

template <class Tower>
Ref<Tower> Place(ScriptableTroop& troop, bool isAlly, double power, const Ref<SceneObject>& cameraTracking) {
    const auto tower =
        troop.InstantiateAndInitializeTroop(isAlly, power, 1, 1, SuperHyperTier::None).template As<Tower>();
    const Vec2 offset = tower->SpawnOffset();
    tower->Owner()->SetParent(cameraTracking, true);
    // With the camera object at x 30 and an offset of (-4, 1), the tower is put at (26, 1, 0): the
    // camera's height plays no part.
    tower->Owner()->SetPosition({cameraTracking->Position().X + offset.X, offset.Y, 0});
    return tower;
}

}  // namespace

void SiegeTowers::Spawn(const HeroBuildingSettings& settings, const Ref<SceneObject>& cameraTracking) {
    Destroy();
    const double power = GameProgressManager::Instance()->CurrentFight()->FightGearPower;
    Player = Place<SiegeTowerPlayer>(*settings.SiegeTowerPlayerPrefab, true, power, cameraTracking);
    // Its power is only set at the start of each wave.
    Enemy = Place<SiegeTowerEnemy>(*settings.SiegeTowerEnemyPrefab, false, 1, cameraTracking);
}

void SiegeTowers::Destroy() {
    // The service is told first, while the tower it refers to still exists.
    GetSiegeTowerService()->EndAttempt();
    // The namespace is needed because this method's own name hides the free function.
    if (Player) ombrik::Destroy(Player->Owner());
    if (Enemy) ombrik::Destroy(Enemy->Owner());
    // Cleared so that a second call finds nothing to destroy.
    Player = nullptr;
    Enemy = nullptr;
}

}  // namespace ombrik
