/*
 * Ties a bonus to a gear and undoes it again. Attach registers the boost with the gear's buff
 * module, moves it below the gear and then calls ApplyGearModification; Detach removes it from the
 * module and calls RevertGearModification. Clear and OnDestroyed both go through Detach. The two
 * kinds change the production of spawners with their own pointer as the key, and the brain kind
 * also listens for new troops.
 */
#include "board/pieces/BoostController.h"

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/modules/GearBuffModule.h"
#include "board/pieces/BoardPiece.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/ItemNames.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(BoostController, (_system, Optional), (_scalerTransform, Optional))
DESCRIBE(BrainBuffController, (_simpleBuffDisplayForSpawnedCharacters, Optional))
DESCRIBE(PowerBuffController, _boostMultiplier)
DESCRIBE(ScriptableBoostDetails, (ID, "textId"), buffPrefab)

void BoostController::Attach(GearController& gear) {
    // After a refusal _attachedGear is still null, so the Detach in OnDestroyed doesn't touch the
    // boost that the gear already carries.
    if (!gear.BuffModule().TryAddBuff(*this)) {
        Destroy(Owner());
        return;
    }
    Owner()->SetParent(gear.Owner(), false);
    Owner()->SetLocalPosition({});
    Owner()->SetLocalRotation({});
    Owner()->SetLocalScale({1, 1, 1});
    _attachedGear = &gear;
    ApplyGearModification(gear);
}

void BoostController::Detach() {
    // Emptying the field first turns a second call into a no-op, as when OnDestroyed follows
    // Clear.
    const auto gear = std::exchange(_attachedGear, nullptr);
    if (!gear) return;
    gear->BuffModule().RemoveBuff(*this);
    RevertGearModification(*gear);
}

void BoostController::Clear() {
    if (_system) _system->Stop();
    // The bonus ends at once, while the object stays for a while so that particles already in the
    // air can die out.
    Detach();
    Destroy(Owner(), 4);
}

void BoostController::LateUpdate() {
    if (_attachedGear && _scalerTransform) BoardPiece::FollowScale(_scalerTransform, *_attachedGear);
}

void BoostController::OnDestroyed() {
    // Raised before Detach, so listeners can still read AttachedGear, unless the boost was
    // detached earlier.
    Destroyed.Raise(*this);
    Detach();
}

float BrainBuffController::ProductionBoost() const {
    // Asked of the data provider and not of _data, so the answer doesn't depend on OnCreated
    // having run.
    return GetDataProvider()->Gears().Get<BrainComponent>(ItemNames::GearBrain).ProductionMultiplier;
}

void BrainBuffController::OnCreated() {
    _data = GetDataProvider()->Gears().Get<BrainComponent>(ItemNames::GearBrain);
    _probability = GetDataProvider()->Gears().Get<BuffComponent>(ItemNames::GearBrain).Probability;
}

void BrainBuffController::ApplyGearModification(GearController& gear) {
    const auto spawner = gear.As<GearTroopSpawnerController>();
    if (!spawner) return;
    spawner->CharacterSpawned.Add(this, &BrainBuffController::OnCharacterSpawned);
    spawner->AddExternalProductionModifier(this, ProductionBoost());
}

void BrainBuffController::RevertGearModification(GearController& gear) {
    const auto spawner = gear.As<GearTroopSpawnerController>();
    if (!spawner) return;
    spawner->CharacterSpawned.Remove(this, &BrainBuffController::OnCharacterSpawned);
    spawner->RemoveExternalProductionMultiplier(this);
}

void BrainBuffController::OnCharacterSpawned(TroopController& troop) {
    // With a probability of 0.3, a roll of 0.2 goes on and one of 0.7 leaves the troop as it is.
    if (Random::Shared().Double() > _probability) return;
    // The modifier holds what comes on top: a multiplier of 1.2 is added as 0.2.
    troop.StatsModule->Stats().AddModifier(
        StatNames::DAMAGE,
        std::make_shared<StatModifier>(_data.DamageMultiplier - 1, StatModType::PercentMult, this));
    if (_simpleBuffDisplayForSpawnedCharacters)
        Instantiate(_simpleBuffDisplayForSpawnedCharacters, troop.Owner())->SetLocalPosition({});
}

void PowerBuffController::ApplyGearModification(GearController& gear) {
    if (const auto spawner = gear.As<GearSpawnerController>())
        spawner->AddExternalProductionModifier(this, ProductionBoost());
}

void PowerBuffController::RevertGearModification(GearController& gear) {
    if (const auto spawner = gear.As<GearSpawnerController>())
        spawner->RemoveExternalProductionMultiplier(this);
}

Ref<BoostController> ScriptableBoostDetails::InstantiateBuff() const { return Instantiate(buffPrefab); }

}  // namespace ombrik
