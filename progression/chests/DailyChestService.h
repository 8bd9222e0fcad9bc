#pragma once

#include "framework/IService.h"

namespace ombrik {

// The chest that fills up with each day's fights.
class DailyChestService : public Service {
    DESCRIBED_CLASS(DailyChestService, Service)

public:
    bool CanDropUpgradeGems() const { return false; }
    void OnLevelLost() {}
};

}  // namespace ombrik
