#pragma once

#include <string_view>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "tutorial/FtueWaveGate.h"

namespace ombrik {

class ABTestingFTUELevel1Redesign;
class FtueLevelSetupSO;
class RemoteConfigService;

// Knows which levels new players meet in another form, and holds the gate through which a lesson stops the
// run.
class FtueLevelSetupService : public Service {
    DESCRIBED_CLASS(FtueLevelSetupService, Service)

public:
    explicit FtueLevelSetupService(std::vector<Ref<FtueLevelSetupSO>> setups = {})
        : _setups(std::move(setups)) {}

    bool IsVariantActive() const;
    static bool IsSameVariant(std::string_view a, std::string_view b);  // whatever their case
    // Null when the level is as always.
    Ref<FtueLevelSetupSO> TryGetActiveSetup(int progressionLevel) const;

    FtueWaveGate WaveGate;

private:
    Ref<ABTestingFTUELevel1Redesign> Config() const;

    Inject<RemoteConfigService> _remoteConfigService;
    std::vector<Ref<FtueLevelSetupSO>> _setups;
};

}  // namespace ombrik
