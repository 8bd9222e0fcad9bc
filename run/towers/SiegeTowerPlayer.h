#pragma once

#include "battlefield/structures/TroopStructureController.h"

namespace ombrik {

// The tower that the player defends in place of a bare number.
class SiegeTowerPlayer : public TroopStructureController {
    DESCRIBED_CLASS(SiegeTowerPlayer, TroopStructureController)

public:
    void InitializeForFight(double maxHealth) { ReviveStructure(maxHealth, maxHealth); }
    void ReviveStructure(double maxHealth, double health);
};

}  // namespace ombrik
