#include "actions/perks/PlayerReference.h"

#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(PlayerReference)

double PlayerReference::Power() const { return GetGearService()->GetTotalPower(); }
double PlayerReference::Health() const { return GameWorldStatsManager::Instance()->CurrentHealth(); }
double PlayerReference::MaxHealth() const { return GameWorldStatsManager::Instance()->MaxHealth(); }

}  // namespace ombrik
