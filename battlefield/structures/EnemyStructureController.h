#pragma once

#include <functional>

#include "battlefield/stage/ISceneStructure.h"
#include "battlefield/units/ITeamAffiliated.h"
#include "platform/data/Enumeration.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AllyManager;
class EnemyManager;
class TroopHealthController;

DESCRIBED_ENUM(EnemyStructureType, Structure, MiniBoss, Boss)
DESCRIBED_ENUM(DecayStrategy, DecayWhenNoAllies, DecayWhenNoEnemiesRemaining)

// Makes a unit the structure of a fight: its enemies come out of it, and it has to fall. Left alone, it decays.
class EnemyStructureController : public Component, public ITeamAffiliated, public ISceneStructure {
    DESCRIBED_CLASS(EnemyStructureController, Component)

public:
    bool IsAlly() const override { return false; }
    EnemyStructureType StructureType() const { return _type; }
    const Ref<SceneObject>& SpawnTransform() const { return _spawnTransform; }
    const Ref<TroopHealthController>& HealthController() const { return _healthController; }
    Vec2 SpawnOffset() const { return _spawnOffset; }
    // The distance from its middle to its front, where it is hit. Only content gives a front to a unit.
    float OriginOffsetForDamage() const { return _originOffsetForDamage; }
    void Heal();

    bool DamageWhenNoAllies = true;              // it decays once it is alone; false if it can fight or walk
    bool DropChest = false;                      // when it falls
    std::function<void()> OnAfterKillAnimation;  // once it has fallen and its chest is open

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;

protected:
    virtual void OnKilled(TroopHealthController& health);

private:
    bool IsLeftAlone() const;

    EnemyStructureType _type{};
    Ref<SceneObject> _spawnTransform;
    Ref<TroopHealthController> _healthController;
    Vec2 _spawnOffset;
    float _originOffsetForDamage = 0;
    DecayStrategy _decayStrategy{};
    Ref<SceneObject> _fire;  // burns while it decays, so that players see why it falls
    Ref<EnemyManager> _enemyManager;
    Ref<AllyManager> _allyManager;
};

}  // namespace ombrik
