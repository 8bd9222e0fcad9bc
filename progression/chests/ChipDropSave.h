#pragma once

#include "persistence/ServerBaseData.h"

namespace ombrik {

// The chips that killed enemies have dropped.
class ChipDropSave : public ServerBaseData {
    DESCRIBED_CLASS(ChipDropSave, ServerBaseData)

public:
    int ChipPityCounter = 0;  // kills since the last chip
    bool ChipFtueDone = false;
    int ChipDropLevelIndex = 0;  // the level to which the count belongs
    int ChipDropLevelCount = 0;
};

}  // namespace ombrik
