/*
 * Unlocks once the saved AnalyticsTracking has reached _unlockLevel, tested at setup and, if still
 * locked, again whenever a game is won.
 */
#include "collection/deck/GearSlotLevelBaseUnlocker.h"

#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "run/flow/GameStateManager.h"

namespace ombrik {

DESCRIBE(GearSlotLevelBaseUnlocker, _unlockLevel)

void GearSlotLevelBaseUnlocker::Initialize() {
    Check();
    // Relies on the Check above; once unlocked, no win needs watching.
    if (IsUnlocked()) return;
    _stateChange = GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) {
        if (state == GameState::WinGame) Check();
    });
}

void GearSlotLevelBaseUnlocker::Check() {
    SetUnlocked(GetData<GameParams>()->AnalyticsTracking >= _unlockLevel);
}

}  // namespace ombrik
