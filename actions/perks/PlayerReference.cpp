#include "actions/perks/PlayerReference.h"

#include <algorithm>

#include "battlefield/actions/triggers/Trigger.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(PlayerReference)

double PlayerReference::Power() const { return GetGearService()->GetTotalPower(); }
double PlayerReference::Health() const { return GameWorldStatsManager::Instance()->CurrentHealth(); }
double PlayerReference::MaxHealth() const { return GameWorldStatsManager::Instance()->MaxHealth(); }

void PlayerReference::AddTrigger(std::shared_ptr<ITrigger> trigger) {
    if (std::ranges::find(_hookedTriggers, trigger) == _hookedTriggers.end())
        _hookedTriggers.push_back(std::move(trigger));
}

void PlayerReference::RemoveTrigger(const std::shared_ptr<ITrigger>& trigger) {
    std::erase(_hookedTriggers, trigger);
}

}  // namespace ombrik
