/*
 * Throws troops out of the gear with a random impulse whose upper limit rises with the merge tier.
 * DoSpawnAction sets that limit, then makes each troop either through the base class, which asks
 * InstantiateSpawnObject, or directly when the tier names another troop. ObjectSpawned reads the
 * limit and pushes the troop, so it has to be set before the first one is made. Once a troop
 * reports that it has spawned, CharacterSpawned passes this on.
 */
#include "board/production/GearTroopSpawnerController.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battlefield/units/FallingTroopController.h"
#include "battlefield/units/TroopController.h"
#include "board/modules/GearMergeModule.h"
#include "common/config/FirstTimeExperience.h"
#include "common/haptics/HapticService.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearTroopSpawnerReferenceContainer, DisplaySprites)
DESCRIBE(GearTroopSpawnerController, (troop, Optional))

void GearTroopSpawnerController::OnCreated() {
    GearSpawnerController::OnCreated();
    const auto container = Owner()->GetComponent<GearTroopSpawnerReferenceContainer>();
    // Without a troop or a container, the sprites of the template stay as they are.
    if (!troop || !container) return;
    // The variant needs both its own sprite and the enabled configuration; otherwise the usual
    // sprite is used.
    const bool isForNewPlayers =
        troop->DisplaySpriteGearFtuxVariant && GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled;
    const auto sprite = isForNewPlayers ? troop->DisplaySpriteGearFtuxVariant : troop->DisplaySpriteGear;
    if (!sprite) return;
    for (const auto& renderer : container->DisplaySprites) renderer->SetSprite(sprite);
    if (Parts()->FillSprite) Parts()->FillSprite->SetSprite(sprite);
}

void GearTroopSpawnerController::DoSpawnAction() {
    const int tier = MergeModule().MergeTier();
    const auto* data = MergeModule().CurrentMergeTierData();
    const auto last = static_cast<int>(std::size(FountainImpulseByTier)) - 1;
    // Tier 1 reads index 0, an upper limit of 1; tier 3 reads 6.5. Higher tiers stay at the last
    // entry: for tier 5, min(4, 2) is 2.
    _pendingImpulseMax = FountainImpulseByTier[std::min(tier - 1, last)];
    for (int i = MergeModule().OutputCount(); i > 0; --i) {
        if (!data || !data->OverrideTroop) {
            GearSpawnerController::DoSpawnAction();
            continue;
        }
        // This way bypasses the base class's action, so placing the troop, pushing it and
        // announcing it must be done here, in that order.
        const auto object = Throw(*data->OverrideTroop);
        object->SetPosition(Parts()->SpawnTransform->Position());
        object->SetRotation(Parts()->SpawnTransform->Rotation());
        ObjectSpawned(object);
        InvokeOnObjectSpawned(object);
    }
    // Back to the lowest limit, so the range of a higher tier does not linger after this release.
    _pendingImpulseMax = FountainImpulseByTier[0];
}

Ref<SceneObject> GearTroopSpawnerController::Throw(ScriptableTroop& thrown) {
    return thrown.InstantiateAndInitializeFallingTroop(true, Power(), 1, 1, MergeModule().Tier())->Owner();
}

Ref<SceneObject> GearTroopSpawnerController::InstantiateSpawnObject() {
    // A gear without a troop cannot release in this way, so it fails with its name instead of
    // passing on a null reference.
    if (!troop)
        throw Error(Format("assets/board/Gears.json: {0} has no troop to throw", ScriptableGear->Name()));
    HapticService::Play(HapticIntensity::Soft);
    return Throw(*troop);
}

// Several troops of one release fly in different directions, like a fountain.
void GearTroopSpawnerController::ObjectSpawned(const Ref<SceneObject>& object) {
    const auto falling = object->GetComponent<FallingTroopController>();
    // Objects that do not fall get neither a push nor a subscription.
    if (!falling) return;
    falling->OnSpawned.Add(this, &GearTroopSpawnerController::OnTroopSpawned);
    // At tier 1 both bounds are 1, so the impulse is always 1; at tier 2 it lies between 1 and 5.
    const float impulse = Random::Shared().Float(FountainImpulseByTier[0], _pendingImpulseMax);
    const float angle = Random::Shared().Float(-FountainConeAngle / 2, FountainConeAngle / 2) *
                        std::numbers::pi_v<float> / 180;
    // The angle is measured from straight up, up to 45 degrees to either side, hence the sine for
    // X. An impulse of 5 at 30 degrees becomes about (2.5, 4.33).
    object->GetComponent<Rigidbody>()->AddImpulse({impulse * std::sin(angle), impulse * std::cos(angle)});
}

}  // namespace ombrik
