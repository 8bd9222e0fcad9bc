// The ways to find targets that content puts together.

#include <limits>

#include "actions/blackboard/ParameterForms.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "run/flow/CharacterManager.h"

namespace ombrik {

// Reports success without touching the parameters, so whatever they held before stays in place.
class NoTarget : public ITargeting {
    DESCRIBED_CLASS(NoTarget, ITargeting)

public:
    bool TryFindTarget(ITargetingSource&, ParametersContainer&) const override { return true; }
};
DESCRIBE(NoTarget)

// Who looks for a target, if that is a unit.
class Self : public ITargeting {
    DESCRIBED_CLASS(Self, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // The cast gives null when the source is not a unit. The parameter is then removed, so
        // that no unit from an earlier search is left in it.
        const auto* module = dynamic_cast<TroopAIModule*>(&source);
        if (module)
            parameters.SetParameter(_self, &module->Troop());
        else
            parameters.RemoveParameter(_self);
        return module != nullptr;
    }

private:
    TroopParameter _self;
};
DESCRIBE(Self, _self)

// Of those that are equally near, the one that joined first.
class ClosestTroop : public ITargeting {
    DESCRIBED_CLASS(ClosestTroop, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override;

protected:
    // An extra filter for subclasses. It is asked only about a unit that has passed the range and
    // direction checks and would become the new closest, so it must not count on seeing every
    // unit.
    virtual bool Condition(const ParametersContainer& parameters, const TroopController& troop) const {
        return true;
    }

private:
    bool _useRangeMultiplierStat = false;
    bool _sourceAlly = false;
    bool _allowBehindTargeting = false;
    OptionalFloatParameter _maxRange;
    TroopParameter _targetOutput;
};
DESCRIBE(ClosestTroop, _useRangeMultiplierStat, _sourceAlly, _allowBehindTargeting, _maxRange, _targetOutput)

bool ClosestTroop::TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const {
    float range = _maxRange.GetValue(parameters);
    if (_useRangeMultiplierStat)
        range *= static_cast<float>(source.StatHolder()->GetStatValue(StatNames::ATTACK_RANGE));
    const float x = source.Position().X, width = source.Width();
    // Either the node's own setting or the global switch is enough to allow targets behind the
    // source.
    const bool allowsBehind = _allowBehindTargeting || TroopHelper::AllowTargetingBehind;
    // Null for a source that is not a unit, in which case there is no troop of its own to leave
    // out of the search.
    const auto* module = dynamic_cast<TroopAIModule*>(&source);
    // The argument is true when both flags agree: for an ally with _sourceAlly set, or for a
    // non-ally with it unset.
    const auto side = TroopHelper::GetCharacterManager(source.IsAlly() == _sourceAlly);

    const CrowdEntry* closest = nullptr;
    float best = std::numeric_limits<float>::max();
    for (const CrowdEntry& entry : side->NearEdges(x, width + range)) {
        const auto* troop = entry.Unit.Get();
        if (!troop || !troop->IsTargetable || (module && troop == &module->Troop())) continue;
        const float distance = TroopHelper::GetDistance(source.Position(), width, *troop);
        // Ties are settled by Index and not by the order of the loop: of two units at distance 2,
        // index 3 replaces index 7. The test of closest guards the read of its Index while nothing
        // has been found.
        const bool isBetter =
            distance < best || (closest && distance == best && entry.Index < closest->Index);
        if (!isBetter || distance > range) continue;
        // Allies face towards larger x and the other side towards smaller x. A unit at the same x
        // is in front for both.
        const bool isInFront = source.IsAlly() ? entry.X >= x : entry.X <= x;
        if (!(isInFront || allowsBehind) || !Condition(parameters, *troop)) continue;
        closest = &entry;
        best = distance;
    }
    // A failed search clears the output as well as returning false, so later readers don't act on
    // an old target.
    if (closest)
        parameters.SetParameter(_targetOutput, closest->Unit);
    else
        parameters.RemoveParameter(_targetOutput);
    return closest != nullptr;
}

}  // namespace ombrik
