/*
 * Fills the gear, enemy and perk providers in layers. Gears and enemies take the packaged table,
 * then the variant's rows for players in the first-time experience, then remote values if their
 * config asks to override; perks have no variant. The order decides who wins, because LoadData
 * puts a later component in the place of an earlier one of the same item and class. The
 * constructor only loads the settings asset, so the providers are filled by InitializeAsync and
 * not before.
 */
#include "items/balancing/DataProvider.h"

#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/ABFtuxGearTweaks.h"
#include "items/balancing/BalancingConfig.h"
#include "items/config/RunSettings.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

DESCRIBE(StaticDataProvider, PlayerBalancing, EnemiesBalancing, PlayerBalancingAbFtux, EnemiesBalancingAbFtux,
         FtuxGearTweaks, PerkBalancing)
DESCRIBE(DataProvider, _remoteConfigService)

namespace {

// A mistake in the packaged table ends the start; one in the remote table only costs its row.
void Check(const PerkBalancing& table) {
    const std::string place = "assets/" + table.Path() + ".json: perks";
    for (const auto& [perk, values] : table.Perks.AsObject()) {
        if (!EnumFromName<ItemNames>(perk))
            throw JsonError(place + ": there is no item \"" + perk + "\"" +
                            DidYouMean(perk, EnumerationOf(ItemNames{}).Names()));
        for (const auto& [name, value] : values.AsObject()) {
            // For a value B of a perk A the message ends in "perks.A.B: expected a number", which
            // leads straight to the entry.
            if (!value.IsNumber()) throw JsonError(place + "." + perk + "." + name + ": expected a number");
        }
    }
}

}  // namespace

DataProvider::DataProvider() : _settings(Assets::Load<StaticDataProvider>("balancing/Settings")) {}

Task<> DataProvider::InitializeAsync() {
    // Loading again would replace components to which callers may still hold pointers.
    if (_isInitialized) return Task<>::Completed();
    const bool isFirstTimeExperience =
        _remoteConfigService->GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled;
    const auto load = [&](EntityDataProvider& table, const Ref<BalancingTable>& packaged,
                          const Ref<BalancingTable>& variant, const BalancingConfig& remote,
                          std::string_view remoteName) {
        table.LoadData(packaged->Rows);
        // The variant may be missing from the settings; the packaged table has to be there.
        if (isFirstTimeExperience && variant) table.LoadData(variant->Rows);
        // The name heads the log lines about unreadable rows. Such a row is left out, and the
        // values loaded before it stay.
        if (remote.ShouldOverride) table.Load(remote.Values, remoteName);
    };
    load(_gearDataProvider, _settings->PlayerBalancing, _settings->PlayerBalancingAbFtux,
         *_remoteConfigService->GetRemoteConfiguration<GearBalancingConfig>(), "GearBalancingConfig");
    load(_enemyDatas, _settings->EnemiesBalancing, _settings->EnemiesBalancingAbFtux,
         *_remoteConfigService->GetRemoteConfiguration<EnemyBalancingConfig>(), "EnemyBalancingConfig");
    if (const auto& packaged = _settings->PerkBalancing) {
        // Comes before LoadRows, so that no row of a faulty table is taken over.
        Check(*packaged);
        _perkProvider.LoadRows(packaged->Perks);
    }
    const auto perks = _remoteConfigService->GetRemoteConfiguration<PerkDataConfig>();
    if (perks->ShouldOverride) _perkProvider.Load(perks->Values);
    _rewardProvider.Load();
    if (const auto& tweaks = _settings->FtuxGearTweaks)
        isFirstTimeExperience ? tweaks->Apply() : tweaks->Restore();
    return Service::InitializeAsync();
}

Ref<DataProvider> GetDataProvider() { return BaseGameContext::Get<DataProvider>(); }

}  // namespace ombrik
