#pragma once

#include "battlefield/stage/CharacterManager.h"

namespace ombrik {

// The player's units: they come from the left.
class AllyManager : public CharacterManager {
    DESCRIBED_CLASS(AllyManager, CharacterManager)

public:
    // The units cheer where they stand, and are gone after two seconds, or after three if they have felled something great.
    void OnFightFinished() override;
    double CheersFor() const;  // seconds of real time that are left of it; 0 when nobody cheers

    float GetSideBound() const override;
    float GetSideDirection() const override { return -1; }
    bool IsEnemyManager() const override { return false; }

private:
    double _cheersUntil = 0;
};

}  // namespace ombrik
