#pragma once

#include "battlefield/stage/ISceneStructure.h"
#include "battlefield/structures/TroopStructureController.h"

namespace ombrik {

// A siege tower: a unit that stays for the whole run. When it falls it isn't destroyed, but used again in the next fight.
class TowerStructure : public TroopStructureController, public ISceneStructure {
    DESCRIBED_CLASS(TowerStructure, TroopStructureController)

public:
    static constexpr double DAMAGED_EVENT_COOLDOWN = 0.1;  // seconds

    AuthoredEvent<> OnDamaged;  // damage that it has survived; at most once in the cooldown
    AuthoredEvent<> OnTowerDestroyed;
    AuthoredEvent<> OnReset;
    // Raised by the waves.
    AuthoredEvent<> OnWaveWon;
    AuthoredEvent<> OnWaveStart;

    Vec2 SpawnOffset() const { return {_spawnOffsetX, _spawnOffsetY}; }  // from the middle of the view
    bool DestroyedFired() const { return _destroyedFired; }

    void OnCreated() override;

protected:
    // Lets it stand again, for the next fight or after a revive.
    void Reset(double maxHealth, double health);
    void CheckPastKillPosition() override {}
    void OnKilled(TroopHealthController& health) override;
    virtual void OnTowerKilled() {}

private:
    void HealthChanged(TroopHealthController& controller, double health);

    float _spawnOffsetX = 0, _spawnOffsetY = 0;
    bool _destroyedFired = false;
    double _lastDamagedTime = -DAMAGED_EVENT_COOLDOWN;
};

}  // namespace ombrik
