#pragma once

#include "run/rules/IModeModule.h"

namespace ombrik {

class SiegeTowerPlayer;

class PlayerHealthModeModule : public IPlayerHealthModeModule {
public:
    int GetPlayerHealth() const override { return DEFAULT_HEALTH; }
};

// Uses the health of a siege tower as the player's health.
class HeroBuildingHealthModeModule : public IPlayerHealthModeModule {
public:
    void InitializeTowerHP(const Ref<SiegeTowerPlayer>& playerTower, int baseHP);  // when a run starts

    int GetPlayerHealth() const override { return _baseHP; }
    void Revive() override;
    void OnFightStarted() override;
    float GetRemainingHealthRatio() const override;
    float GetLivesLostLastFight() const override;  // in tenths of the tower's health

private:
    Ref<SiegeTowerPlayer> _playerTower;
    int _baseHP = 0;
    int _maxHP = 0;
    double _towerHPAtFightStart = 0;
};

}  // namespace ombrik
