/*
 * Asks the GameStateManager anew at each call, so no answer is kept.
 */
#include "battlefield/stage/IsInCombat.h"

#include "battlefield/stage/GameStateManager.h"

namespace ombrik {

bool IsInCombat() {
    const auto states = GameStateManager::Instance();
    return states && states->CurrentGameState() == GameState::Combat;
}

}  // namespace ombrik
