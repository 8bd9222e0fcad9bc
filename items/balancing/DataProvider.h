#pragma once

#include "actions/perks/PerkDataProvider.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/balancing/EntityDataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "platform/content/Asset.h"

namespace ombrik {

class ABFtuxGearTweaks;
class RemoteConfigService;

// The packaged tables.
class StaticDataProvider : public Asset {
    DESCRIBED_CLASS(StaticDataProvider, Asset)

public:
    Ref<BalancingTable> PlayerBalancing;
    Ref<BalancingTable> EnemiesBalancing;
    Ref<ombrik::PerkBalancing> PerkBalancing;
    // Replaces rows of PlayerBalancing in the variant of the first-time experience.
    Ref<BalancingTable> PlayerBalancingAbFtux;
    Ref<BalancingTable> EnemiesBalancingAbFtux;
    Ref<ABFtuxGearTweaks> FtuxGearTweaks;
};

// The balancing values of gears and units: packaged tables, and remote values that replace them.
class DataProvider : public Service {
    DESCRIBED_CLASS(DataProvider, Service)

public:
    DataProvider();
    Task<> InitializeAsync() override;

    const GearDataProvider& Gears() const { return _gearDataProvider; }
    const EntityDataProvider& Enemies() const { return _enemyDatas; }
    const RewardProvider& Rewards() const { return _rewardProvider; }
    const PerkDataProvider& Perks() const { return _perkProvider; }

private:
    Inject<RemoteConfigService> _remoteConfigService;
    Ref<StaticDataProvider> _settings;
    EntityDataProvider _enemyDatas;
    GearDataProvider _gearDataProvider;
    RewardProvider _rewardProvider;
    PerkDataProvider _perkProvider;
};

Ref<DataProvider> GetDataProvider();

}  // namespace ombrik
