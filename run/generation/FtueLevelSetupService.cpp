/*
 * Decides whether a campaign level is replaced by the setup of the configured variant.
 * InitializeAsync has to run first, because it disables an unknown variant; the queries afterwards
 * rely on Enable alone.
 */
#include "run/generation/FtueLevelSetupService.h"

#include <algorithm>

#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/TextCase.h"
#include "run/generation/FtueLevelSetupSO.h"

namespace ombrik {

DESCRIBE(FtueLevelSetupService, _remoteConfigService)

Ref<ABTestingFTUELevel1Redesign> FtueLevelSetupService::Config() const {
    return _remoteConfigService->GetRemoteConfiguration<ABTestingFTUELevel1Redesign>();
}

Task<> FtueLevelSetupService::InitializeAsync() {
    const auto config = Config();
    // Any setup of the variant is enough, whatever its level. Null setups are skipped.
    const bool isKnown = std::ranges::any_of(
        _setups, [&](const auto& setup) { return setup && IsSameVariant(setup->Variant, config->Variant); });
    if (config->Enable && !isKnown) {
        Log::Error(
            Format("ABTestingFTUELevel1Redesign: there is no first level '{0}'; players get the usual one.",
                   config->Variant));
        // Written to the configuration object itself, since IsVariantActive and TryGetActiveSetup
        // read the flag from there.
        config->Enable = false;
    }
    return Service::InitializeAsync();
}

bool FtueLevelSetupService::IsVariantActive() const { return Config()->Enable; }

bool FtueLevelSetupService::IsSameVariant(std::string_view a, std::string_view b) {
    return EqualIgnoringCase(a, b);
}

Ref<FtueLevelSetupSO> FtueLevelSetupService::TryGetActiveSetup(int progressionLevel) const {
    const auto config = Config();
    if (!config->Enable) return nullptr;
    // Level and variant must both match, so an active variant still returns null for levels it has
    // no setup for. Among duplicates the first wins.
    const auto found = std::ranges::find_if(_setups, [&](const auto& setup) {
        return setup && setup->ProgressionLevel == progressionLevel &&
               IsSameVariant(setup->Variant, config->Variant);
    });
    return found == _setups.end() ? nullptr : *found;
}

}  // namespace ombrik
