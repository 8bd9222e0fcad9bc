/*
 * Holds the parts of module set-up that DefaultMode and BossMode have in common. Each one's
 * CreateModule calls RegisterHealthModule among its own registrations and RegisterLastModules
 * after them, so a change here reaches both. The two gear settings come from remote configuration
 * in the same way for both.
 */
#include "modes/ALevelMode.h"

#include "framework/RemoteConfigService.h"
#include "modes/modules/EndGamePopupModeModule.h"
#include "modes/modules/HealthModules.h"
#include "modes/modules/RunModules.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/WinGameCanvasController.h"
#include "run/shop/VideoGearOffers.h"
#include "run/towers/SiegeTowers.h"

namespace ombrik {

ABTestingGetAllGearsRVConfig& ALevelMode::GetAllGearsRVConfig() const {
    return *GetRemoteConfiguration<ABTestingGetAllGearsRVConfig>();
}

ABTestingGetBestGearRVConfig& ALevelMode::GetBestGeasRVConfig() const {
    return *GetRemoteConfiguration<ABTestingGetBestGearRVConfig>();
}

// Both classes are registered under the same interface, so whoever asks for
// IPlayerHealthModeModule needn't know which of them it gets.
void ALevelMode::RegisterHealthModule() {
    if (DoSiegeTowersFight())
        RegisterModule<IPlayerHealthModeModule>(std::make_unique<HeroBuildingHealthModeModule>());
    else
        RegisterModule<IPlayerHealthModeModule>(std::make_unique<PlayerHealthModeModule>());
}

void ALevelMode::RegisterLastModules() {
    RegisterModule<IDeckLoaderModeModule>(
        std::make_unique<DeckLoaderModeModule>(IDeckLoaderModeModule::DEFAULT_DECK_INDEX));
    RegisterModule<IProgressIndicatorModeModule>(std::make_unique<ProgressIndicatorModeModule>("l_wave"));
    RegisterModule<IEndGamePopupModeModule>(
        std::make_unique<EndGamePopupModeModule<FailGameCanvasController, WinGameCanvasController>>());
}

}  // namespace ombrik
