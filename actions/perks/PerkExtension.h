#pragma once

#include <vector>

#include "actions/perks/APerkSO.h"

namespace ombrik {

class Gear;

struct GearPerk {
    Ref<GearPerkSO> Data;
    int Level = 0;  // an index into the levels of its definition
};

class PerkExtension {
public:
    // The abilities in the slots of a gear; none for one that the player doesn't own.
    static std::vector<GearPerk> GetPerks(const Gear& gear);
};

}  // namespace ombrik
