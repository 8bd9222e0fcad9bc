#include "board/production/GearTroopSpawnerController.h"

#include "battlefield/units/FallingTroopController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearTroopSpawnerController, (troop, Optional))

Ref<SceneObject> GearTroopSpawnerController::InstantiateSpawnObject() {
    return troop->InstantiateAndInitializeFallingTroop(true, Power(), 1, 1, SuperHyperTier::None)->Owner();
}

void GearTroopSpawnerController::ObjectSpawned(const Ref<SceneObject>& object) {
    const auto falling = object->GetComponent<FallingTroopController>();
    if (!falling) return;
    falling->OnSpawned.Add(this, std::function<void(TroopController&)>(
                                     [this](TroopController& landed) { CharacterSpawned.Raise(landed); }));
}

}  // namespace ombrik
