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

// Knows which levels are different for new players, and holds the gate by which a lesson can stop the run.
class FtueLevelSetupService : public Service {
    DESCRIBED_CLASS(FtueLevelSetupService, Service)

public:
    explicit FtueLevelSetupService(std::vector<Ref<FtueLevelSetupSO>> setups = {})
        : _setups(std::move(setups)) {}

    // Switches off a variant that content doesn't know, so that new players get the usual first level and its lessons.
    Task<> InitializeAsync() override;

    bool IsVariantActive() const;
    static bool IsSameVariant(std::string_view a, std::string_view b);  // ignores upper and lower case
    // Null if the level is the usual one.
    Ref<FtueLevelSetupSO> TryGetActiveSetup(int progressionLevel) const;

    FtueWaveGate WaveGate;

private:
    Ref<ABTestingFTUELevel1Redesign> Config() const;

    Inject<RemoteConfigService> _remoteConfigService;
    std::vector<Ref<FtueLevelSetupSO>> _setups;
};

}  // namespace ombrik
