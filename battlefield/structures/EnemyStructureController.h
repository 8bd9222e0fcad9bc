#pragma once

#include "battlefield/units/ITeamAffiliated.h"
#include "platform/scene/Component.h"
#include "run/flow/ISceneStructure.h"

namespace ombrik {

class TroopHealthController;

// Makes a unit the structure of a fight: its enemies come out of it, and it has to fall.
class EnemyStructureController : public Component, public ITeamAffiliated, public ISceneStructure {
    DESCRIBED_CLASS(EnemyStructureController, Component)

public:
    bool IsAlly() const override { return false; }
    const Ref<SceneObject>& SpawnTransform() const { return _spawnTransform; }
    const Ref<TroopHealthController>& HealthController() const { return _healthController; }
    // Its front lies so far before its middle.
    float OriginOffsetForDamage() const { return _originOffsetForDamage; }

    bool DamageWhenNoAllies = true;  // it decays when it is alone

private:
    Ref<SceneObject> _spawnTransform;
    Ref<TroopHealthController> _healthController;
    float _originOffsetForDamage = 2;
};

}  // namespace ombrik
