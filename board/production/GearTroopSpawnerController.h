#pragma once

#include "board/production/GearSpawnerController.h"

namespace ombrik {

class ScriptableTroop;
class TroopController;

// A gear that releases troops.
class GearTroopSpawnerController : public GearSpawnerController {
    DESCRIBED_CLASS(GearTroopSpawnerController, GearSpawnerController)

public:
    Event<TroopController&> CharacterSpawned;  // it has landed

    ombrik::GearType GearType() const override { return GearType::Troop; }

    Ref<ScriptableTroop> troop;

protected:
    Ref<SceneObject> InstantiateSpawnObject() override;
    void ObjectSpawned(const Ref<SceneObject>& object) override;
};

}  // namespace ombrik
