/*
 * Creates a troop at a random place beside the camera's centre and reports it as spawned at once.
 * The base class drives the spawning and calls the overrides here, which replace the place and the
 * moment of the report.
 */
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopController.h"
#include "board/modules/GearMergeModule.h"
#include "board/production/GearTroopSpawnerController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Puts its tower straight onto the battlefield.
class GearTowerOfSkullsController : public GearTroopSpawnerController {
    DESCRIBED_CLASS(GearTowerOfSkullsController, GearTroopSpawnerController)

protected:
    Ref<SceneObject> InstantiateSpawnObject() override {
        return troop
            ->InstantiateAndInitializeTroop(true, Power(), 1, 1, MergeModule().Tier(),
                                            GetSpawnPositionForTower())
            ->Owner();
    }
    // It stands where others have to land first. A merged gear may throw another troop, which lands.
    void ObjectSpawned(const Ref<SceneObject>& object) override {
        GearTroopSpawnerController::ObjectSpawned(object);
        // An object without a TroopController gets just the base handling.
        if (const auto tower = object->GetComponent<TroopController>()) OnTroopSpawned(*tower);
    }
    bool KeepsSpawnPlace() const override { return true; }

private:
    Vec3 GetSpawnPositionForTower() const {
        const auto offset = [this] {
            return Random::Shared().Float(_randomXOffsetRange.X, _randomXOffsetRange.Y);
        };
        // The offset is drawn separately for x and y. With the default range and the camera at x =
        // 0, x lies between -4 and -3 and y between -3 and -2.
        const float x = CameraManager2D::Instance()->Owner()->Position().X - 3.5f + offset();
        return {x, offset() - 2.5f, 0};
    }

    Vec2 _randomXOffsetRange{-0.5f, 0.5f};
};
DESCRIBE(GearTowerOfSkullsController, _randomXOffsetRange)

}  // namespace ombrik
