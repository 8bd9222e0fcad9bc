#pragma once

#include "battlefield/units/TroopController.h"

namespace ombrik {

// The tower that the player defends in place of a bare number.
class SiegeTowerPlayer : public TroopController {
    DESCRIBED_CLASS(SiegeTowerPlayer, TroopController)

public:
    void InitializeForFight(double maxHealth) { ReviveStructure(maxHealth, maxHealth); }
    void ReviveStructure(double maxHealth, double health);
};

}  // namespace ombrik
