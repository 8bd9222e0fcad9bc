#include "battlefield/units/FallingTroopController.h"

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "common/RemoteConfigService.h"
#include "common/config/BoardVariants.h"
#include "common/pooling/ResourceManager.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "run/flow/CharacterManager.h"

namespace ombrik {

DESCRIBE(FallingTroopController, _enemyVelocityProfile, _displaySprite,
         (_superUnitLandingFeedbackPrefab, Optional))

void FallingTroopController::Initialize(Ref<ScriptableTroop> troop, bool isAlly, double power,
                                        float healthMultiplier, float damageMultiplier, SuperHyperTier tier) {
    if (!isAlly) OverrideVelocityProfile(_enemyVelocityProfile);
    _troop = troop;
    _isAlly = isAlly;
    SetPower(power);
    _healthMultiplier = healthMultiplier;
    _damageMultiplier = damageMultiplier;
    _tier = tier;
    const float size = GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->GetSizeMultiplier(tier);
    Owner()->SetLocalScale(Owner()->LocalScale() * size);

    const auto sprite = isAlly ? troop->DisplaySpriteAlly : troop->DisplaySpriteEnemy;
    if (!sprite) Log::Error("Sprite is null in " + troop->Asset::Name(), this);
    SetTroopOutline(*_displaySprite, isAlly);
    _displaySprite->SetSprite(sprite);
    if (isAlly && troop->ShouldSpawnNearCenter(true))
        OverrideYPosition(GetSpawnManager()->GetYSpawnNearCenter());
}

Ref<CharacterManager> FallingTroopController::GetSpawnManager() const {
    return TroopHelper::GetCharacterManager(_isAlly);
}

void FallingTroopController::Convert() {
    const auto unit = _troop->InstantiateAndInitializeTroop(_isAlly, Power(), _healthMultiplier,
                                                            _damageMultiplier, _tier, LandingPlace());
    if (_tier != SuperHyperTier::None)
        ResourceManager::SpawnFromPool(_superUnitLandingFeedbackPrefab, LandingPlace());
    OnSpawned.Raise(*unit);
    Destroy(Owner());
}

}  // namespace ombrik
