#pragma once

#include "framework/IService.h"

namespace ombrik {

// The passes of the season, whose tiers give rewards.
class BattlePassService : public Service {
    DESCRIBED_CLASS(BattlePassService, Service)

public:
    bool IsXPEarningAllowed() const { return false; }
};

}  // namespace ombrik
