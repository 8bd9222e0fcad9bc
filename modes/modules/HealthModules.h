#pragma once

#include "run/rules/IModeModule.h"

namespace ombrik {

class PlayerHealthModeModule : public IPlayerHealthModeModule {
public:
    int GetPlayerHealth() const override { return DEFAULT_HEALTH; }
};

// The player's health is that of a siege tower.
class HeroBuildingHealthModeModule : public IPlayerHealthModeModule {
public:
    void InitializeTowerHP(const Ref<SiegeTowerPlayer>& playerTower, int baseHP);  // at the start of a run

    int GetPlayerHealth() const override { return _baseHP; }
    void Revive() override;
    void OnFightStarted() override;
    float GetRemainingHealthRatio() const override;
    float GetLivesLostLastFight() const override;  // as if the tower had ten

private:
    Ref<SiegeTowerPlayer> _playerTower;
    int _baseHP = 0;
    int _maxHP = 0;
    double _towerHPAtFightStart = 0;
};

}  // namespace ombrik
