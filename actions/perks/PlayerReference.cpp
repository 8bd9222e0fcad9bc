/*
 * Answers for the player's stats by asking the gear service and the current run on each call;
 * health can be read only during a run.
 */
#include "actions/perks/PlayerReference.h"

#include "battlefield/stage/IRun.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PlayerReference)

double PlayerReference::Power() const { return GetGearService()->GetTotalPower(); }
double PlayerReference::Health() const { return IRun::Current()->CurrentHealth(); }
double PlayerReference::MaxHealth() const { return IRun::Current()->MaxHealth(); }

}  // namespace ombrik
