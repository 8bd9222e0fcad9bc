// Conditions about the performing unit.

#include "battlefield/actions/conditions/Condition.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "platform/data/Describe.h"

namespace ombrik {

class IsTargetEnemyInRangeData : public AConditionData {
    AUTHORED_CLASS(IsTargetEnemyInRangeData, AConditionData)
};
class IsTargetEnemyInRange : public ACondition<IsTargetEnemyInRangeData> {
    using Live::Live;
    // Not taken from the SourceView, since that may be an effect of the unit.
    const Ref<TroopController> _troopController = [this] {
        const auto module = _references.Source.As<TroopAIModule>();
        return module ? &module->Troop() : nullptr;
    }();
    bool Check() override { return _troopController && _troopController->IsTargetInRange(); }
};
LIVE_CLASS(IsTargetEnemyInRange, IsTargetEnemyInRangeData)

}  // namespace ombrik
