#pragma once

#include "common/utility/Singleton.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// The phase of the battle scene. Saves and statistics hold the numbers.
DESCRIBED_ENUM(GameState, Pregame, Combat, Store, FailGame, WinGame, Transition, PregameLoading)

// Which phase the battle scene is in, and for how long the player has been at this mission.
class GameStateManager : public Singleton<GameStateManager> {
    DESCRIBED_CLASS(GameStateManager, Singleton<GameStateManager>)

public:
    // Raised with each call of SetGameState, also when the state stays the same.
    Announcement<GameState> OnStateChanged;

    GameState CurrentGameState() const { return _currentGameState; }
    void SetGameState(GameState state);
    static bool IsLevelEnd(GameState state);
    // In seconds of game time, over all attempts at the level.
    float TimeSpentInMission() const { return _timeSpentInMission; }

    void OnCreated() override;
    void Update() override;

private:
    GameState _currentGameState = GameState::Pregame;
    float _timeSpentInMission = 0;
};

}  // namespace ombrik
