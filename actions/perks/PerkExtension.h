#pragma once

#include "actions/perks/gear/GearPerkService.h"

namespace ombrik {

class PerkExtension {
public:
    // The abilities in the slots of a gear; none for one that the player doesn't own.
    static PerkModule::PerkList GetPerks(const Gear& gear) {
        return GetGearPerkService()->GetEquipedPerks(gear);
    }
};

}  // namespace ombrik
