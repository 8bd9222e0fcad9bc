#pragma once

#include "framework/IService.h"

namespace ombrik {

// Lets some enemies of a run drop a boss gem.
class ChipDropService : public Service {
    DESCRIBED_CLASS(ChipDropService, Service)

public:
    void OnGameplayStart() {}
    void OnGameplayEnd() {}
};

}  // namespace ombrik
