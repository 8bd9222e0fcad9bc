#pragma once

#include "items/gears/GearSorting.h"

namespace ombrik {

// Gears in a ring, as the deck screen shows them: first the deck, slot by slot, then the others. Dummies are left out: they
// are only fed to others.
class GearNeighbours {
public:
    // The next gear (1) or the previous one (-1); the gear itself when there is no other.
    static std::shared_ptr<Gear> Find(const Deck<Gear>& deck, const GearSorting::GearList& others,
                                      const std::shared_ptr<Gear>& gear, int direction);
};

}  // namespace ombrik
