/*
 * Declares two waves that replace the usual rules for winning and losing with the fate of the
 * siege towers. Both override the reactions of their base classes and share the pattern of a flag
 * that is reset at each start.
 */
#pragma once

#include "run/flow/FightWave.h"
#include "run/towers/SiegeTowers.h"

namespace ombrik {

// Both sides have a tower. The side whose tower falls first has lost, whatever the player's health is.
class HeroBuildingFightWave : public FightWave {
public:
    HeroBuildingFightWave(WaveSetting setting, SiegeTowers towers, EnemyTowerWaveSkin skin)
        : FightWave(std::move(setting)), _towers(std::move(towers)), _skin(skin) {}

    Task<CompletionStatus> StartWave(int fightIndex, bool isLastWave, CancellationToken run) override;

protected:
    std::optional<Vec3> SpawnOrigin() const override;
    void OnHealthChanged(int) override {}
    // A kill is only counted; it doesn't decide the fight.
    void OnCharacterKilled(TroopController& unit) override { CountKill(unit); }
    // The fight goes on after the last enemy has died, until a tower falls.
    bool EndsWithItsEnemies() const override { return false; }

private:
    void WinByTower();

    const SiegeTowers _towers;
    const EnemyTowerWaveSkin _skin;
    // Set by whichever path notices the win first, so that the others don't announce it again.
    bool _waveWonFired = false;
};

// The player's tower is attacked by a boss.
class HeroBuildingBossWave : public StructureWave {
public:
    HeroBuildingBossWave(WaveSetting setting, std::shared_ptr<StructureSpawnWaveHook> structure,
                         SiegeTowers towers, EnemyTowerWaveSkin skin)
        : StructureWave(std::move(setting), std::move(structure)), _towers(std::move(towers)), _skin(skin) {}

    Task<CompletionStatus> StartWave(int fightIndex, bool isLastWave, CancellationToken run) override;

protected:
    // Health is ignored here too: the wave is lost when the player's tower falls.
    void OnHealthChanged(int) override {}
    void OnStructureKilled() override;

private:
    const SiegeTowers _towers;
    const EnemyTowerWaveSkin _skin;
    bool _waveWonFired = false;
};

}  // namespace ombrik
