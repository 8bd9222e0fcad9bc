#pragma once

#include "board/production/GearSpawnerController.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class ScriptableTroop;
class TroopController;

// Where the troop is seen on its gear.
class GearTroopSpawnerReferenceContainer : public Component {
    DESCRIBED_CLASS(GearTroopSpawnerReferenceContainer, Component)

public:
    std::vector<Ref<SpriteRenderer>> DisplaySprites;
};

// A gear that throws troops onto the battlefield: more of them the further it is merged.
class GearTroopSpawnerController : public GearSpawnerController {
    DESCRIBED_CLASS(GearTroopSpawnerController, GearSpawnerController)

public:
    static constexpr float FountainImpulseByTier[] = {1, 5, 6.5f};
    static constexpr float FountainConeAngle = 90;  // degrees

    Announcement<TroopController&> CharacterSpawned;  // it has landed

    ombrik::GearType GearType() const override { return GearType::Troop; }
    void OnCreated() override;

    Ref<ScriptableTroop> troop;

protected:
    void DoSpawnAction() override;
    Ref<SceneObject> InstantiateSpawnObject() override;
    void ObjectSpawned(const Ref<SceneObject>& object) override;
    virtual void OnTroopSpawned(TroopController& troop) { CharacterSpawned.Raise(troop); }

private:
    Ref<SceneObject> Throw(ScriptableTroop& troop);

    float _pendingImpulseMax = 1;
};

}  // namespace ombrik
