/*
 * Compares the player's level with a threshold at initialization and, only if the slot stays
 * locked, listens to game states to compare again at each win.
 */
#include "collection/spare/GearSlotLevelBaseUnlocker.h"

#include "battlefield/stage/GameStateManager.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearSlotLevelBaseUnlocker, _unlockLevel)

void GearSlotLevelBaseUnlocker::Initialize() {
    Check();
    if (IsUnlocked()) return;
    _stateChange = GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) {
        if (state == GameState::WinGame) Check();
    });
}

void GearSlotLevelBaseUnlocker::Check() { SetUnlocked(PlayerLevel() >= _unlockLevel); }

}  // namespace ombrik
