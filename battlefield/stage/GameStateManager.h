#pragma once

#include "common/GameState.h"
#include "common/utility/Singleton.h"
#include "platform/core/Announcement.h"

namespace ombrik {

// Which phase the battle scene is in, and for how long the player has been at this mission.
class GameStateManager : public Singleton<GameStateManager> {
    DESCRIBED_CLASS(GameStateManager, Singleton<GameStateManager>)

public:
    // Raised with each call of SetGameState, also when the state stays the same.
    Announcement<GameState> OnStateChanged;

    GameState CurrentGameState() const { return GamePhase::Current(); }
    void SetGameState(GameState state);
    static bool IsLevelEnd(GameState state);
    static bool IsLobby(GameState state) {
        return state == GameState::Pregame || state == GameState::PregameLoading;
    }
    // In seconds of game time, over all attempts at the level.
    float TimeSpentInMission() const { return _timeSpentInMission; }

    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

private:
    float _timeSpentInMission = 0;
};

}  // namespace ombrik
