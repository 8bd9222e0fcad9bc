// What takes control of units away from them.

#include "actions/blackboard/ParameterForms.h"
#include "actions/library/Knockback.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"

namespace ombrik {

class KnockbackAction : public AAction<KnockbackActionData> {
    using Live::Live;
    void Act() override {
        const auto targets = TroopsAt(_data->TargetInput);
        for (const auto& target : targets) {
            TroopCombatController::ApplyKnockback(target,
                                                  {.Distance = Get(_data->KnockbackForceInput),
                                                   .OnlyTowardsTheirSide = _data->AllowKnockbackOnlyToSide});
        }
        Set(_data->KnockbackedTroopOutput, std::make_shared<TroopList::element_type>(targets));
    }
};
ACTION_CLASS(KnockbackAction, "Action - KnockbackAction", KnockbackActionData, TargetInput,
             KnockbackForceInput, AllowKnockbackOnlyToSide, KnockbackedTroopOutput)

}  // namespace ombrik
