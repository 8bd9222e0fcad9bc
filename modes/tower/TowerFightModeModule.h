#pragma once

#include "run/generation/FightRules.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

class TowerMode;

// The values from which the power of a floor's enemies was computed.
struct BalancingValues {
    double Top8GearsPower = 0;  // at the start of the event
    double FloorRequiredPower = 0;
    double CurrentPlayerGearPower = 0;
    double FloorXMultiplier = 0, FloorXMinPowerMultiplier = 0, FloorXMaxPowerMultiplier = 0;
    double EnemyPowerRatio = 0;
    double BaseEnemyPower = 0, FloorXMinEnemyPower = 0, FloorXMaxEnemyPower = 0;
    double FinalFightPower = 0;
};

// Makes an endless fight for each floor up to the next checkpoint.
class TowerFightModeModule : public IFightModeModule {
public:
    explicit TowerFightModeModule(TowerMode& mode) : _mode(mode) {}

    std::vector<std::shared_ptr<FightDetail>> GetAllFights() override;
    std::unique_ptr<IWaveImplementation> GetWaveImplementation() const override;
    GearPowerRange CalculateWavesPower(const IMode& mode,
                                       const std::vector<std::shared_ptr<FightDetail>>& fights) override;
    const std::vector<BalancingValues>& BalancingValuesPerFloor() const { return _balancingValues; }

private:
    std::shared_ptr<FightDetail> GenerateWave(int wave, int floor) const;
    std::vector<std::shared_ptr<const IFightComponent>> GetFightExtraRules(int floor) const;

    TowerMode& _mode;
    std::vector<BalancingValues> _balancingValues;
};

// Explains these values to developers, for each floor up to the next checkpoint.
class TowerCheatWaveInfoModeModule : public ICheatWaveInfoModeModule {
public:
    std::string GenerateGameplayInfo() const override;
};

}  // namespace ombrik
