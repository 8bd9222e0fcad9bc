#pragma once

#include "run/rules/IMode.h"

namespace ombrik {

// Takes fights from the generator, with the power that the mode's difficulty sets.
class DefaultFightModeModule : public IFightModeModule {
public:
    explicit DefaultFightModeModule(const IMode& mode) : _mode(mode) {}  // the mode owns this module

    std::vector<std::shared_ptr<FightDetail>> GetAllFights() override;
    std::unique_ptr<IWaveImplementation> GetWaveImplementation() const override;
    GearPowerRange CalculateWavesPower(const IMode& mode,
                                       const std::vector<std::shared_ptr<FightDetail>>& fights) override;

protected:
    virtual std::vector<int> GetStructureWaves() const;  // the fights that have a structure

    const IMode& _mode;
};

}  // namespace ombrik
