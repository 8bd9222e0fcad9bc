#pragma once

#include "persistence/ServerBaseData.h"

namespace ombrik {

// Counts the boss gems that killed enemies have dropped.
class ChipDropSave : public ServerBaseData {
    DESCRIBED_CLASS(ChipDropSave, ServerBaseData)

public:
    int ChipPityCounter = 0;  // kills since the last gem
    bool ChipFtueDone = false;
    int ChipDropLevelIndex = 0;  // the level for which they were counted
    int ChipDropLevelCount = 0;
};

}  // namespace ombrik
