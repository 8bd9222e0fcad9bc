#pragma once

#include "framework/IService.h"
#include "platform/core/Event.h"

namespace ombrik {

// The passes of the season, whose tiers give rewards.
class BattlePassService : public Service {
    DESCRIBED_CLASS(BattlePassService, Service)

public:
    bool IsXPEarningAllowed() const { return false; }
    Event<> OnPhaseChanged;  // a pass has begun or ended
};

}  // namespace ombrik
