#pragma once

#include "battlefield/stage/CharacterManager.h"

namespace ombrik {

// The player's units: they come from the left.
class AllyManager : public CharacterManager {
    DESCRIBED_CLASS(AllyManager, CharacterManager)

public:
    // The units step apart and cheer, and are gone after two seconds.
    void OnFightFinished() override;
    bool IsCheering() const;

    float GetSideBound() const override;
    float GetSideDirection() const override { return -1; }
    bool IsEnemyManager() const override { return false; }

private:
    void StepApart(std::vector<Ref<TroopController>> units) const;

    double _cheersUntil = 0;
};

}  // namespace ombrik
