#pragma once

#include "actions/blessings/BlessingType.h"
#include "framework/IService.h"

namespace ombrik {

// What the player's blessings do to a run.
class BlessingsService : public Service {
    DESCRIBED_CLASS(BlessingsService, Service)

public:
    float GetBlessingIncreaseMultiplier(BlessingType) const { return 1; }  // none can be had yet
};

}  // namespace ombrik
