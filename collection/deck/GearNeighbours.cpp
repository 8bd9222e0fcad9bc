/*
 * Steps from a gear to its neighbour in a ring that wraps at both ends.
 */
#include "collection/deck/GearNeighbours.h"

#include <algorithm>
#include <iterator>

namespace ombrik {

std::shared_ptr<Gear> GearNeighbours::Find(const Deck<Gear>& deck, const GearSorting::GearList& others,
                                           const std::shared_ptr<Gear>& gear, int direction) {
    GearSorting::GearList ring = deck.GetDeck();
    std::ranges::copy_if(others, std::back_inserter(ring), [](const auto& each) { return !each->IsDummy(); });
    const auto place = std::ranges::find(ring, gear) - ring.begin();
    const auto count = std::ssize(ring);
    // Adding count keeps the index from going negative: in a ring of 5, place 0 and direction -1
    // give 4.
    return place == count ? gear : ring[(place + direction + count) % count];
}

}  // namespace ombrik
