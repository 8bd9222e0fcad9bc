#pragma once

#include <optional>
#include <string>

#include "framework/IService.h"
#include "platform/core/Event.h"

namespace ombrik {

// The passes of the season, whose tiers give rewards.
class BattlePassService : public Service {
    DESCRIBED_CLASS(BattlePassService, Service)

public:
    bool IsXPEarningAllowed() const { return false; }
    std::optional<int> GetTierValue(const std::string& pass, int tier) const { return std::nullopt; }
    Event<> OnPhaseChanged;  // a pass has begun or ended
};

}  // namespace ombrik
