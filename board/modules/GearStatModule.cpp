/*
 * Fills a gear's stats from its data on construction; luck alone takes nothing from there and
 * begins at 0.
 */
#include "board/modules/GearStatModule.h"

#include "board/gear/GearController.h"
#include "items/gears/Gear.h"

namespace ombrik {

GearStatModule::GearStatModule(GearController& gear) : AGearModule(gear) {
    _stats.Add(StatNames::PRODUCTION_REQUIREMENT, Stat(gear.Data->GearData.ProductionRequirement));
    _stats.Add(StatNames::LUCK, Stat(0));
    _stats.Add(StatNames::GEAR_COST, Stat(gear.Data->Cost()));
    _stats.Add(StatNames::PRODUCTION_COOLDOWN, Stat(gear.Data->GearData.Cooldown));
}

}  // namespace ombrik
