#include "debug/Workshop.h"

#include "platform/data/Describe.h"
#include "run/flow/GameStateManager.h"

namespace ombrik {

DESCRIBE(Workshop)

void Workshop::OnFirstFrame() { GameStateManager::Instance()->SetGameState(GameState::Store); }

}  // namespace ombrik
