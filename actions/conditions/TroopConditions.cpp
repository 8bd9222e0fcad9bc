// Conditions that ask for the unit that acts.

#include "actions/conditions/Condition.h"
#include "battlefield/units/TroopController.h"
#include "platform/data/Describe.h"

namespace ombrik {

class IsTargetEnemyInRangeData : public AConditionData {
    AUTHORED_CLASS(IsTargetEnemyInRangeData, AConditionData)
};
class IsTargetEnemyInRange : public ACondition<IsTargetEnemyInRangeData> {
    using Live::Live;
    // Looked up once, when the condition is made. A source view that is no TroopController leaves
    // it null, and Check then answers false instead of failing.
    const Ref<TroopController> _troopController = _references.SourceView.As<TroopController>();
    bool Check() override { return _troopController && _troopController->IsTargetInRange(); }
};
LIVE_CLASS(IsTargetEnemyInRange, IsTargetEnemyInRangeData)

}  // namespace ombrik
