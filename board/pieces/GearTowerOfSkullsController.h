/*
 * Declares a troop spawner gear that sets its troop down at a place of its own instead of letting
 * it land.
 */
#pragma once

#include "board/production/GearTroopSpawnerController.h"

namespace ombrik {

// Puts its tower straight onto the battlefield.
class GearTowerOfSkullsController : public GearTroopSpawnerController {
    DESCRIBED_CLASS(GearTowerOfSkullsController, GearTroopSpawnerController)

protected:
    Ref<SceneObject> InstantiateSpawnObject() override;
    void ObjectSpawned(const Ref<SceneObject>& object) override;
    bool KeepsSpawnPlace() const override { return true; }

private:
    Vec3 GetSpawnPositionForTower() const;

    // Lower and upper bound of the random shift, used for both axes.
    Vec2 _randomXOffsetRange{-0.5f, 0.5f};
};

}  // namespace ombrik
