#pragma once

// For the source files of the targeting nodes.

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"

namespace ombrik {

// Who looks for a target, if that is a unit.
inline TroopController* UnitOf(ITargetingSource& source) {
    const auto* module = dynamic_cast<TroopAIModule*>(&source);
    return module ? &module->Troop() : nullptr;
}

inline float Reach(const ITargetingSource& source, float range, bool useRangeMultiplierStat) {
    return useRangeMultiplierStat
               ? range * static_cast<float>(source.StatHolder()->GetStatValue(StatNames::ATTACK_RANGE))
               : range;
}

// Writes the target to the blackboard; if nothing was found it removes the key, so that nobody uses an old target.
template <class T>
bool Output(ParametersContainer& parameters, const AGenericParameter<T>& key, const T& found) {
    if (found)
        parameters.SetParameter(key, found);
    else
        parameters.RemoveParameter(key);
    return found != nullptr;
}

}  // namespace ombrik
