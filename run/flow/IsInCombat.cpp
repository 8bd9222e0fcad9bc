/*
 * Tells whether a fight is on; false while there is no GameStateManager.
 */
#include "run/flow/IsInCombat.h"

#include "run/flow/GameStateManager.h"

namespace ombrik {

bool IsInCombat() {
    const auto states = GameStateManager::Instance();
    return states && states->CurrentGameState() == GameState::Combat;
}

}  // namespace ombrik
