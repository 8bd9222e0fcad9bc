/*
 * Sets or clears one flag of an ability and leaves the others alone.
 */
#include "actions/perks/gear/GearPerk.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ItemPerk)

void GearPerk::SetTag(GearPerkNotifTag tag, bool isSet) {
    // The bit is removed first in both cases. NEW and UNLOCKED make 3; clearing UNLOCKED leaves 1,
    // which is NEW.
    const int others = static_cast<int>(NotifTag) & ~static_cast<int>(tag);
    NotifTag = static_cast<GearPerkNotifTag>(others | (isSet ? static_cast<int>(tag) : 0));
}

}  // namespace ombrik
