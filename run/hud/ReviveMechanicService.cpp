/*
 * Answers whether a lost run may go on, from remote settings and the player's data that are read
 * anew at each call. The campaign's answer joins a chance with a gate for beginners; the boss
 * mode's answer is its settings or null.
 */
#include "run/hud/ReviveMechanicService.h"

#include "framework/RemoteConfigService.h"
#include "items/config/RunSettings.h"
#include "modes/boss/BossModeService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

DESCRIBE(ReviveMechanicService, _bossModeService, _remoteConfigService, _nakamaManager)

bool ReviveMechanicService::ReviveIsAvailable() const {
    const auto improvements = _remoteConfigService->GetRemoteConfiguration<ReviveImprovementsConfig>();
    // The random number is drawn only if neither setting already grants the revive. A chance of
    // 0.3 would let about 30 of 100 losses pass.
    const bool isLucky =
        improvements->AlwaysShowRevive ||
        _remoteConfigService->GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>()->Enable ||
        Random::Shared().Float(0, 1) <= GameProgressManager::REVIVE_CHANCE_AVAILABILITY;
    const auto params = _nakamaManager->GetData<GameParams>();
    // Both must hold: in chapter 2 a player with Level 0 is no beginner.
    const bool isBeginner = params->Chapter() == 1 && _nakamaManager->GetData<GameVariables>()->Level <= 1;
    return isLucky && (improvements->IgnoreChapterLevelGate || !isBeginner);
}

Ref<BossModeReviveConfig> ReviveMechanicService::ReviveIsAvailableInBossMode() const {
    if (!_bossModeService->AB_BossReviveSystemActivated()) return nullptr;
    const auto config = _remoteConfigService->GetRemoteConfiguration<BossModeReviveConfig>();
    return config->ReviveOption == ReviveOption::NO_REVIVE ? nullptr : config;
}

}  // namespace ombrik
