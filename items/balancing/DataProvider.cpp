#include "items/balancing/DataProvider.h"

#include "common/config/BalancingOverrides.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/ABFtuxGearTweaks.h"
#include "items/config/RunSettings.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(StaticDataProvider, PlayerBalancing, EnemiesBalancing, PlayerBalancingAbFtux, EnemiesBalancingAbFtux,
         FtuxGearTweaks, PerkBalancing)
DESCRIBE(DataProvider, _remoteConfigService)

DataProvider::DataProvider() : _settings(Assets::Load<StaticDataProvider>("balancing/Settings")) {}

Task<> DataProvider::InitializeAsync() {
    if (_isInitialized) return Task<>::Completed();
    const bool isFirstTimeExperience =
        _remoteConfigService->GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled;
    const auto load = [&](EntityDataProvider& table, const Ref<BalancingTable>& packaged,
                          const Ref<BalancingTable>& variant, const BalancingConfig& remote,
                          std::string_view remoteName) {
        table.LoadData(packaged->Rows);
        if (isFirstTimeExperience && variant) table.LoadData(variant->Rows);
        if (remote.ShouldOverride) table.Load(remote.Values, remoteName);
    };
    load(_gearDataProvider, _settings->PlayerBalancing, _settings->PlayerBalancingAbFtux,
         *_remoteConfigService->GetRemoteConfiguration<GearBalancingConfig>(), "GearBalancingConfig");
    load(_enemyDatas, _settings->EnemiesBalancing, _settings->EnemiesBalancingAbFtux,
         *_remoteConfigService->GetRemoteConfiguration<EnemyBalancingConfig>(), "EnemyBalancingConfig");
    if (_settings->PerkBalancing) _perkProvider.LoadRows(_settings->PerkBalancing->Perks);
    const auto perks = _remoteConfigService->GetRemoteConfiguration<PerkDataConfig>();
    if (perks->ShouldOverride) _perkProvider.Load(perks->Values);
    _rewardProvider.Load();
    if (const auto& tweaks = _settings->FtuxGearTweaks)
        isFirstTimeExperience ? tweaks->Apply() : tweaks->Restore();
    return Service::InitializeAsync();
}

Ref<DataProvider> GetDataProvider() { return BaseGameContext::Get<DataProvider>(); }

}  // namespace ombrik
