#pragma once

#include "run/flow/CharacterManager.h"

namespace ombrik {

// The units of a wave: they come from the right.
class EnemyManager : public CharacterManager {
    DESCRIBED_CLASS(EnemyManager, CharacterManager)

public:
    float GetSideBound() const override;
    float GetSideDirection() const override { return 1; }
    bool IsEnemyManager() const override { return true; }
};

}  // namespace ombrik
