#pragma once

#include "framework/IService.h"
#include "items/rewards/RewardSO.h"

namespace ombrik {

// The gears that players can summon, one table for each rarity.
class RewardDropService : public Service {
    DESCRIBED_CLASS(RewardDropService, Service)

public:
    Task<> InitializeAsync() override;

    Ref<RewardSO> CommonDrop, UncommonDrop, RareDrop, EpicDrop, LegendaryDrop;
};

Ref<RewardDropService> GetRewardDropService();

}  // namespace ombrik
