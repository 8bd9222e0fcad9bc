#pragma once

#include "framework/IService.h"

namespace ombrik {

// Decides where and how often videos are offered.
class RvPlacementService : public Service {
    DESCRIBED_CLASS(RvPlacementService, Service)

public:
    int CurrentLevel = -1;  // the one that was lost last; -1 after a victory
};

}  // namespace ombrik
