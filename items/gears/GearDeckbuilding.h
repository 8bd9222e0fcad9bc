#pragma once

#include "items/gears/Deckbuilding.h"
#include "items/gears/Gear.h"

namespace ombrik {

class GearService;

// The decks of the player's gears.
class GearDeckbuilding : public Deckbuilding<Gear> {
public:
    GearDeckbuilding(GearService& gearService, int equipableAmount, std::function<int()> getNbSlotsUnlocked)
        : Deckbuilding(equipableAmount, std::move(getNbSlotsUnlocked)), _gearService(gearService) {}

    // Whether a run may begin: all open slots are filled, as far as the player has different gears.
    bool CanPlay() const;
    double GetTotalPower() const;
    // The gear of that kind in the current deck, or null.
    std::shared_ptr<Gear> GetSameGearEquiped(const Gear& gear) const;
    // True while a slot is free and a gear could fill it.
    bool IsDeckNotCompleted() const;

protected:
    IInventoryHolder<Gear>& InventoryHolder() const override;
    GearData& SaveSystem() const override;

private:
    GearService& _gearService;
};

}  // namespace ombrik
