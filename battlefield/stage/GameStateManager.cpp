/*
 * Sets the phase in GamePhase, announces it, and counts game time outside of the lobby phases.
 */
#include "battlefield/stage/GameStateManager.h"

#include "battlefield/structures/EnemyMiniBossController.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameStateManager)

void GameStateManager::OnCreated() {
    Singleton::OnCreated();
    // These flags are static and would otherwise carry over from an earlier battle.
    EnemyMiniBossController::MiniBossThisWave = false;
    EnemyMiniBossController::MiniBossDefeatedThisWave = false;
    // Goes on from the level's running clock; without GameParams it starts at 0.
    if (const auto params = GetData<GameParams>()) _timeSpentInMission = params->RunningLevelClock;
}

void GameStateManager::SetGameState(GameState state) {
    // Set before the announcement, so that listeners who ask for the current state get the new
    // one.
    GamePhase::Set(state);
    OnStateChanged.Raise(state);
}

bool GameStateManager::IsLevelEnd(GameState state) {
    return state == GameState::Pregame || state == GameState::FailGame || state == GameState::WinGame;
}

void GameStateManager::Update() {
    if (!IsLobby(GamePhase::Current())) _timeSpentInMission += static_cast<float>(Clock::DeltaTime());
}

void GameStateManager::OnDestroyed() {
    Singleton::OnDestroyed();
    // Set directly, so OnStateChanged isn't raised here.
    GamePhase::Set(GameState::Pregame);
}

}  // namespace ombrik
