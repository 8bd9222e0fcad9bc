#pragma once

#include <vector>

#include "framework/IService.h"
#include "tutorial/FtueWaveGate.h"

namespace ombrik {

class ScriptableGear;
class ScriptableLevel;

// A level that new players meet in another form.
struct FtueLevelSetup {
    // What a shop of the run offers; empty for the usual gears.
    std::vector<Ref<ScriptableGear>> TryGetShopOverride(int /*shopIndex*/) const { return {}; }

    Ref<ScriptableLevel> Level;  // null: the usual one
};

class FtueLevelSetupService : public Service {
    DESCRIBED_CLASS(FtueLevelSetupService, Service)

public:
    // Null when the level is as always.
    const FtueLevelSetup* TryGetActiveSetup(int /*progressionLevel*/) const { return nullptr; }

    FtueWaveGate WaveGate;
};

}  // namespace ombrik
