#pragma once

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// The phase of the battle scene. Saves and statistics hold the numbers.
DESCRIBED_ENUM(GameState, Pregame, Combat, Store, FailGame, WinGame, Transition, PregameLoading)

// The present phase, for code that may not include the battlefield. GameStateManager sets it.
class GamePhase {
public:
    static GameState Current();  // Pregame where there is no battle scene
    static void Set(GameState state);
};

}  // namespace ombrik
