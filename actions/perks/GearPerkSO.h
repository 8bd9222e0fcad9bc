#pragma once

#include <vector>

#include "actions/blackboard/ParametersContainer.h"
#include "items/ItemSO.h"

namespace ombrik {

struct PerkLevelData {
    DESCRIBED_RECORD(PerkLevelData)
    ActionDataList Actions;
};

// Defines a perk: what it does on each of its levels.
class APerkSO : public ItemSO {
    DESCRIBED_CLASS(APerkSO, ItemSO)

public:
    ombrik::ConfigParameters ConfigParameters;  // balancing values that it needs
    std::vector<PerkLevelData> Levels;
};

// An ability, which the player puts into a slot of a gear.
class GearPerkSO : public APerkSO {
    DESCRIBED_CLASS(GearPerkSO, APerkSO)

public:
    Types Type() const override { return Types::GEARPERK; }
};

}  // namespace ombrik
