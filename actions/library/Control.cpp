// Actions that take control of units away from their side.

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Knockback.h"
#include "battlefield/actions/runtime/LastingSource.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"

namespace ombrik {

class KnockbackAction : public AAction<KnockbackActionData> {
    using Live::Live;
    // The targets are resolved once, so the units that are pushed and the units in the output come
    // from the same list.
    void Act() override {
        const auto targets = TroopsAt(_data->TargetInput);
        for (const auto& target : targets) {
            TroopCombatController::ApplyKnockback(target,
                                                  {.Distance = Get(_data->KnockbackForceInput),
                                                   .OnlyTowardsTheirSide = _data->AllowKnockbackOnlyToSide});
        }
        // The blackboard gets a list of its own, independent of the local vector. It names the
        // targets for which a knockback was asked, whether or not they moved; without targets it
        // is an empty list.
        Set(_data->KnockbackedTroopOutput, std::make_shared<TroopList::element_type>(targets));
    }
};
ACTION_CLASS(KnockbackAction, "Action - KnockbackAction", KnockbackActionData, TargetInput,
             KnockbackForceInput, AllowKnockbackOnlyToSide, KnockbackedTroopOutput)

class StunData : public AActionData {
    AUTHORED_CLASS(StunData, AActionData)
    TargetParameter Targets;
    LengthParameter StunDuration;  // in seconds, before the unit's resistance
};
class Stun : public AAction<StunData> {
    using Live::Live;
    void Act() override {
        for (const auto& troop : TroopsAt(_data->Targets)) {
            // Dead units are skipped, and the duration is read anew for each living one.
            if (troop->IsAlive()) troop->StunThis(Get(_data->StunDuration));
        }
    }
};
ACTION_CLASS(Stun, "Action - Stun", StunData, Targets, StunDuration)

class FreezeData : public AActionData {
    AUTHORED_CLASS(FreezeData, AActionData)
    TargetParameter Targets;
    LengthParameter Duration;
};
class Freeze : public AAction<FreezeData> {
    using Live::Live;
    void Act() override {
        for (const auto& troop : TroopsAt(_data->Targets)) {
            // As in Stun, a unit that is dead when this acts gets nothing.
            if (troop->IsAlive()) troop->FreezeThis(Get(_data->Duration));
        }
    }
};
ACTION_CLASS(Freeze, "Action - Freeze", FreezeData, Targets, Duration)

// Nothing hurts the targets for some seconds.
class InvulnerableData : public AActionData {
    AUTHORED_CLASS(InvulnerableData, AActionData)
    TargetParameter Targets;
    LengthParameter Duration;
};
class Invulnerable : public AAction<InvulnerableData> {
    using Live::Live;
    void Act() override {
        for (const auto& troop : TroopsAt(_data->Targets)) {
            // The status is made inside the loop, so no two units share one object.
            if (troop->IsAlive())
                troop->AddStatus(std::make_shared<InvulnerableStatus>(Get(_data->Duration)));
        }
    }
};
ACTION_CLASS(Invulnerable, "Action - Invulnerable", InvulnerableData, Targets, Duration)

// Moves the targets to the other side: to that of the performer, or to the opposite one.
class PossessData : public AActionData {
    AUTHORED_CLASS(PossessData, AActionData)
    bool OtherSide = false;
    TargetParameter Targets;
    OptionalFloatParameter Duration = -1;  // negative: for ever
};
class Possess : public AAction<PossessData> {
    using Live::Live;
    // Built together with the action, not in Act, so the side is asked of this member and not of
    // the references at the time of acting.
    const LastingSource _source{_references};
    void Act() override {
        // The side the targets end up on. An allied performer gives true, or false with OtherSide;
        // a performer that is no ally gives false, or true with OtherSide.
        const bool side = _source.IsAlly() != _data->OtherSide;
        for (const auto& troop : TroopsAt(_data->Targets)) {
            // The unit is asked about the side it would move to, which with OtherSide is not the
            // performer's. A refusal leaves out just this unit.
            if (troop->CanChangeSide(side))
                troop->AddStatus(std::make_shared<PossessionStatus>(side, Get(_data->Duration)));
        }
    }
};
ACTION_CLASS(Possess, "Action - Possess", PossessData, OtherSide, Targets, Duration)

}  // namespace ombrik
