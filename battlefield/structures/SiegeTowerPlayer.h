#pragma once

#include "battlefield/structures/TowerStructure.h"

namespace ombrik {

// The tower that the player defends in some runs. Its health replaces the player's own.
class SiegeTowerPlayer : public TowerStructure {
    DESCRIBED_CLASS(SiegeTowerPlayer, TowerStructure)

public:
    AuthoredEvent<> OnMatchStart;
    AuthoredEvent<bool> OnWaveEnd;  // whether it was won
    AuthoredEvent<> OnRevived;
    AuthoredEvent<> OnHealed;

    ItemNames ItemID() const override;
    void InitializeForFight(double maxHealth);
    void ReviveStructure(double maxHealth, double health);
    void HealToFull();

protected:
    void InitializeModules() override;

private:
    void StandAnew(double maxHealth, double health);
};

}  // namespace ombrik
