#pragma once

#include "items/spare/GearSlotUnlocker.h"

namespace ombrik {

enum class GameState;

// Opens a slot of the deck when the player has won enough levels.
class GearSlotLevelBaseUnlocker : public GearSlotUnlocker {
    DESCRIBED_CLASS(GearSlotLevelBaseUnlocker, GearSlotUnlocker)

public:
    void Initialize() override;
    void Dispose() { _stateChange = {}; }

private:
    void Check();

    int _unlockLevel = 0;
    ScopedConnection _stateChange;
};

}  // namespace ombrik
