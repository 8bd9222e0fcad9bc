#include "board/pieces/GearTowerOfSkullsController.h"

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopController.h"
#include "board/modules/GearMergeModule.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearTowerOfSkullsController, _randomXOffsetRange)

Vec3 GearTowerOfSkullsController::GetSpawnPositionForTower() const {
    const auto offset = [this] {
        return Random::Shared().Float(_randomXOffsetRange.X, _randomXOffsetRange.Y);
    };
    const float x = CameraManager2D::Instance()->Owner()->Position().X - 3.5f + offset();
    return {x, offset() - 2.5f, 0};
}

Ref<SceneObject> GearTowerOfSkullsController::InstantiateSpawnObject() {
    return troop
        ->InstantiateAndInitializeTroop(true, Power(), 1, 1, MergeModule().Tier(), GetSpawnPositionForTower())
        ->Owner();
}

// It stands where others have to land first. A merged gear may throw another troop, which lands.
void GearTowerOfSkullsController::ObjectSpawned(const Ref<SceneObject>& object) {
    GearTroopSpawnerController::ObjectSpawned(object);
    if (const auto tower = object->GetComponent<TroopController>()) OnTroopSpawned(*tower);
}

}  // namespace ombrik
