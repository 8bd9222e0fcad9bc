/*
 * Builds the modules of a mode, finds them by interface and destroys them, and offers two helpers
 * for the end of a run. _allModules owns the modules, while _modules only points into it, so both
 * are always emptied together. PreInit has to come before any lookup, and Dispose makes the mode
 * ready for another PreInit.
 */
#include "run/rules/ABaseMode.h"

#include "battlefield/structures/EnemyMiniBossController.h"
#include "common/localization/Localization.h"
#include "common/localization/LocalizationParameter.h"
#include "framework/BaseGameContext.h"
#include "items/NumberExtension.h"
#include "items/gears/GearService.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

void ABaseMode::PreInit() {
    CreateModule();
    // Starts after all modules are registered, so that one can look up another. The index stays
    // valid even if a module registers more here.
    for (std::size_t i = 0; i < _allModules.size(); ++i) _allModules[i]->InitModule();
}

void ABaseMode::Dispose() {
    // Resetting one by one fixes the order of destruction, which clearing the vector would not.
    for (auto& module : _allModules) module.reset();
    _allModules.clear();
    _modules.clear();
}

IModeModule* ABaseMode::FindModule(const std::type_info& interface) const {
    const auto found = _modules.find(interface);
    return found == _modules.end() ? nullptr : found->second;
}

void ABaseMode::ReportWonRun() {
    const auto analytics = BaseGameContext::Get<GameplayAnalyticsService>();
    const auto progress = GameProgressManager::Instance();
    // The index starts at 0, so of 10 fights number 9 is the last.
    analytics->WinWave(progress->FightIndex(), progress->FightIndex() >= progress->FightCount() - 1,
                       EnemyMiniBossController::MiniBossThisWave,
                       EnemyMiniBossController::MiniBossDefeatedThisWave);
    analytics->OnMissionFinish(true);
}

std::string ABaseMode::HintAfterDefeat(double requiredPower, const Ref<LocalizationParameter>& parameter) {
    // Nobody who has read "16.3K / 16.3K" in the lobby would believe that he is too weak.
    const bool isWeak = NumberExtension::ReadsLess(GetGearService()->GetTotalPower(), requiredPower);
    return Localization::GetTranslation(isWeak ? "l_FailHint_GearNotPowerfulEnough" : "l_FailHint_Board", {},
                                        parameter);
}

}  // namespace ombrik
