#pragma once

#include "framework/IService.h"

namespace ombrik {

class ScriptableLevel;

// A level that new players meet in another form.
struct FtueLevelSetup {
    Ref<ScriptableLevel> Level;  // null: the usual one
};

class FtueLevelSetupService : public Service {
    DESCRIBED_CLASS(FtueLevelSetupService, Service)

public:
    // Null when the level is as always.
    const FtueLevelSetup* TryGetActiveSetup(int /*progressionLevel*/) const { return nullptr; }
};

}  // namespace ombrik
