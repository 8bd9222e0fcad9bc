/*
 * Gives the default answers of some module interfaces, for modes that don't override them. They
 * are computed at each call from the run's statistics, its progress or the remote configuration,
 * and nothing is stored here.
 */
#include "run/rules/IModeModule.h"

#include <algorithm>

#include "common/config/ABTestingHeroBuildingConfig.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(IModeModule)

void IPlayerHealthModeModule::Revive() {
    const auto stats = GameWorldStatsManager::Instance();
    // Rounds up, so a maximum of 5 heals 3.
    stats->Heal(CeilToInt(stats->MaxHealth() * 0.5));
}

float IPlayerHealthModeModule::GetRemainingHealthRatio() const {
    const auto stats = GameWorldStatsManager::Instance();
    // Counts as full health when there is nothing to measure, which also avoids a division by
    // zero.
    if (!stats || stats->MaxHealth() < 1) return 1;
    return std::clamp(static_cast<float>(stats->CurrentHealth()) / static_cast<float>(stats->MaxHealth()),
                      0.0f, 1.0f);
}

float IPlayerHealthModeModule::GetLivesLostLastFight() const {
    const auto stats = GameWorldStatsManager::Instance();
    return stats ? static_cast<float>(stats->DamageLastTurn()) : 0;
}

std::pair<float, float> IProgressIndicatorModeModule::GetProgressPercent() const {
    const auto progress = GameProgressManager::Instance();
    // At least 1, so that a run without fights doesn't divide by zero.
    const auto fights = static_cast<float>(std::max(1, progress->FightCount()));
    const auto index = static_cast<float>(progress->FightIndex());
    // At index 3 of 10 fights the bar goes from 0.3 to 0.4.
    return {index / fights, (index + 1) / fights};
}

float IEndGamePopupModeModule::LosePopupDelay() {
    const auto towers = GetRemoteConfiguration<ABTestingHeroBuildingConfig>();
    return towers->Enable ? towers->RevivePopupDelay : 0;
}

}  // namespace ombrik
