/*
 * Runs the two kinds of waves in which the player has a siege tower. Each StartWave announces the
 * start to the towers, listens for the fall of the player's tower, lets its base class run the
 * wave and then reports the end. A win can be noticed early, when the enemy's tower or the boss
 * falls, or only from the final outcome, so _waveWonFired makes sure that OnWaveWon is raised once
 * per wave.
 */
#include "run/towers/HeroBuildingWaves.h"

#include <utility>

#include "framework/screens/UIManager.h"
#include "platform/scene/SceneObject.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

namespace {

void EndWave(const SiegeTowers& towers, bool isWon, bool& waveWonFired) {
    // Raises the win only if no earlier handler did. OnWaveEnd follows in either case, so
    // listeners hear of the win before the end.
    if (isWon && !std::exchange(waveWonFired, true)) towers.Player->OnWaveWon.Raise();
    towers.Player->OnWaveEnd.Raise(isWon);
}

}  // namespace

Task<CompletionStatus> HeroBuildingFightWave::StartWave(int fightIndex, bool isLastWave,
                                                        CancellationToken run) {
    // Keeps the wave alive while the coroutine is suspended, since the handlers below capture a
    // bare this.
    const auto self = shared_from_this();
    _waveWonFired = false;
    _towers.Player->OnWaveStart.Raise();
    _towers.Enemy->OnWaveStart.Raise();
    _towers.Enemy->InitializeForWave(Fight().FightGearPower);
    _towers.Enemy->SetSkin(_skin);
    _setting.Fight->SpawnDelayOffset = _towers.Enemy->SpawnAnimationDelay();
    // Both connections last until the coroutine ends, so a tower that falls later can't change the
    // outcome of this wave.
    const ScopedConnection lost =
        _towers.Player->OnTowerDestroyed.Add([this] { SetOutcome(CompletionStatus::FAIL); });
    const ScopedConnection won = _towers.Enemy->OnTowerDestroyed.Add([this] { WinByTower(); });
    const auto outcome = co_await FightWave::StartWave(fightIndex, isLastWave, run);
    EndWave(_towers, outcome == CompletionStatus::SUCCESS, _waveWonFired);
    co_return outcome;
}

// Enemies come out of their tower.
std::optional<Vec3> HeroBuildingFightWave::SpawnOrigin() const {
    return _towers.Enemy->SpawnTransform()->Position();
}

// The player also gets the coins of the enemies that hadn't appeared yet.
void HeroBuildingFightWave::WinByTower() {
    if (!std::exchange(_waveWonFired, true)) _towers.Player->OnWaveWon.Raise();
    // Has to be read before the outcome is set, while the wave is still running. With nothing left
    // to appear, neither the coins nor the analytics are touched.
    if (const int coins = _setting.EnemyManager->GetUnspawnedCoinValue(); coins > 0) {
        _setting.StatsManager->CollectCoins(Vec2::Of(UIManager::ScreenCenter), coins, CoinSource::GENERIC);
        if (const auto analytics = GetGameplayAnalyticsService()) analytics->RegisterKillCoinEarned(coins);
    }
    SetOutcome(CompletionStatus::SUCCESS);
}

Task<CompletionStatus> HeroBuildingBossWave::StartWave(int fightIndex, bool isLastWave,
                                                       CancellationToken run) {
    const auto self = shared_from_this();
    _towers.Enemy->SetSkin(_skin);
    _waveWonFired = false;
    // Made before the wave runs, while the structure still exists, and used afterwards with the
    // outcome.
    const MiniBossHeadDrop head(SpawnedStructure());
    _towers.Player->OnWaveStart.Raise();
    const ScopedConnection lost =
        _towers.Player->OnTowerDestroyed.Add([this] { SetOutcome(CompletionStatus::FAIL); });
    const auto outcome = co_await StructureWave::StartWave(fightIndex, isLastWave, run);
    head.DropIfWon(outcome);
    EndWave(_towers, outcome == CompletionStatus::SUCCESS, _waveWonFired);
    // Done after a defeat too, so the enemy's tower is active again when the boss wave is over.
    _towers.Enemy->Owner()->SetActive(true);
    co_return outcome;
}

void HeroBuildingBossWave::OnStructureKilled() {
    // Raised before the base class handles the kill, so that the cheer doesn't wait for the wave
    // to finish.
    if (!std::exchange(_waveWonFired, true)) _towers.Player->OnWaveWon.Raise();
    StructureWave::OnStructureKilled();
}

}  // namespace ombrik
