// Actions that change the health of units, other than attacks.

#include "actions/library/Health.h"

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "platform/core/Log.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class ApplyOnHit : public ACompositeAction<ApplyOnHitData> {
    using Live::Live;
    // Taken from the unit when this action is made. What is added to the unit's hits later reaches
    // only actions that are made after that.
    const Children _onHitActions = CreateOnHitActions();

    Children CreateOnHitActions() {
        if (const auto module = _references.Source.As<TroopAIModule>()) {
            // Ends the recursion. A strike makes its on-hit actions under the guard below; if one
            // of them is an attack with an ApplyOnHit of its own, that one gets here with the flag
            // set and stays empty.
            if (MakingHitActions::IsNow()) return CreateChildren({});
            // Has to exist while CreateChildren runs, since the new actions look at the flag as
            // they are made. It is reset after the children have been created.
            const MakingHitActions making;
            return CreateChildren(module->OnHitActions.Actions());
        }
        // The action remains usable without a unit as its source: it has no children, but Execute
        // still writes down the targets.
        Log::Error("Trying to apply on hit effects from a non troop source. Abort.");
        return CreateChildren({});
    }

    Task<> Execute() override {
        // Written before the children start, so that they can read whom the strike hit. This
        // happens even when there are no children.
        Set(SkillSystemData().OnHitTargets,
            std::make_shared<TroopList::element_type>(TroopsAt(_data->TargetInput)));
        return ExecuteActionsAsync(_onHitActions);
    }
};
ACTION_CLASS(ApplyOnHit, "Action - ApplyOnHit", ApplyOnHitData, TargetInput)

DESCRIBED_ENUM(ArrayOperation, ADD, REMOVE)

class ModifyOnHitActionsData : public AActionData {
    AUTHORED_CLASS(ModifyOnHitActionsData, AActionData)
    ArrayOperation Operation{};
    TargetParameter TargetInput;
    OptionalActionListParameter Actions;
    ActionListParameter OutputActions;
};
class ModifyOnHitActions : public AAction<ModifyOnHitActionsData> {
    using Live::Live;
    void Act() override {
        // Always the same objects, since REMOVE finds them by their address.
        const auto actions = Get(_data->Actions);
        // Without a list nothing is changed, and the output is not written either.
        if (!actions) return;
        for (const auto& troop : TroopsAt(_data->TargetInput)) {
            // Both operations pass the source along with the list, so a REMOVE has to come from
            // the same source as the ADD it takes back.
            ActionsContainer& onHit = troop->AIModule->OnHitActions;
            if (_data->Operation == ArrayOperation::ADD)
                onHit.AddActions(_references.Source.Get(), *actions);
            else
                onHit.RemoveActions(_references.Source.Get(), *actions);
        }
        // Hands on the very list that was used, not a copy, so that a later REMOVE can be given
        // the same objects.
        Set(_data->OutputActions, actions);
    }
};
ACTION_CLASS(ModifyOnHitActions, "Action - ModifyOnHitActions", ModifyOnHitActionsData, Operation,
             TargetInput, Actions, OutputActions)

class DOTActionData : public AActionData {
    AUTHORED_CLASS(DOTActionData, AActionData)
    std::string Id;
    Ref<SimpleDOTController> DOTPrefab;
    TargetParameter TargetInput;
    BoolParameter CanStack;
    FloatParameter DamageMultiplierInput, TickRateInput, DurationInput;
};
class DOTAction : public AAction<DOTActionData> {
    using Live::Live;
    // The damage stat as it was when the action was made. A change between then and Act does not
    // alter the effect.
    const double _damage = Stat(StatNames::DAMAGE);
    void Act() override {
        DOTComponent values;
        values.DamagePerSecondMultiplier = Get(_data->DamageMultiplierInput);
        values.DamageOverTimeDuration = Get(_data->DurationInput);
        values.DamageOverTimeTick = Get(_data->TickRateInput);
        for (const auto& troop : TroopsAt(_data->TargetInput)) {
            // Each target gets its own effect object, placed where the unit is, while the values
            // are shared by all of them.
            const auto effect = Instantiate(_data->DOTPrefab, troop->Owner()->Position(),
                                            troop->Owner()->Rotation(), troop->Owner());
            // Comes before Attach, which is told nothing but the unit: the damage, the timing, the
            // id and the stacking rule must be known by then.
            effect->Initialize(values, _damage, _data->Id, Get(_data->CanStack));
            effect->Attach(*troop);
        }
    }
};
ACTION_CLASS(DOTAction, "Action - DOTAction", DOTActionData, Id, DOTPrefab, TargetInput, CanStack,
             DamageMultiplierInput, TickRateInput, DurationInput)

class HealActionData : public AActionData {
    AUTHORED_CLASS(HealActionData, AActionData)
    TargetParameter TargetInput;
    OptionalFloatParameter HealMultiplierInput = 1;
};
class HealAction : public AAction<HealActionData> {
    using Live::Live;
    // Read when the action is made, whereas the multiplier is read when it acts.
    const double _baseHeal = Stat(StatNames::HEALING);
    void Act() override {
        // Each living target gets the full amount and it is not divided among them: a stat of 200
        // and a multiplier of 1.5 heal everyone by up to 300.
        const double healing = _baseHeal * Get(_data->HealMultiplierInput);
        for (const auto& troop : TroopsAt(_data->TargetInput)) {
            if (troop->IsAlive()) troop->HealthController->HealThis(healing, true, true);
        }
    }
};
ACTION_CLASS(HealAction, "Action - Heal", HealActionData, TargetInput, HealMultiplierInput)

class SetReflectiveDamageData : public AActionData {
    AUTHORED_CLASS(SetReflectiveDamageData, AActionData)
    bool Add = true;
    TargetParameter Targets;
    OptionalFloatParameter Amount;  // 1: full health
};
class SetReflectiveDamage : public AAction<SetReflectiveDamageData> {
    using Live::Live;
    void Act() override {
        // The address serves as a key. Removal passes it without an amount, so a reflection has to
        // be removed by the same source that added it.
        const void* source = _references.Source.Get();
        for (const auto& troop : TroopsAt(_data->Targets)) {
            if (_data->Add)
                troop->HealthController->AddDamageReflection(Get(_data->Amount), source);
            else
                troop->HealthController->RemoveDamageReflection(source);
        }
    }
};
ACTION_CLASS(SetReflectiveDamage, "Action - SetReflectiveDamage", SetReflectiveDamageData, Add, Targets,
             Amount)

class SetDamageReceivedMultiplierData : public AActionData {
    AUTHORED_CLASS(SetDamageReceivedMultiplierData, AActionData)
    TargetParameter Targets;
    bool Add = false;
    OptionalFloatParameter DamageMultiplier;
    bool RemoveOnCleanup = false;
    OptionalFloatParameter Duration = -1;  // seconds; negative: until another action removes it
};
class SetDamageReceivedMultiplier : public AAction<SetDamageReceivedMultiplierData> {
    using Live::Live;
    void Act() override {
        const float multiplier = Get(_data->DamageMultiplier);
        // Kept for the removal later, which must reach the units that got the multiplier, even if
        // the target parameter means others by then.
        const auto troops = TroopsAt(_data->Targets);
        for (const auto& troop : troops) {
            if (_data->Add)
                troop->HealthController->AddDamageMultiplier(multiplier);
            else
                troop->HealthController->RemoveDamageMultiplier(multiplier);
        }
        // A removal is final: duration and cleanup matter only after adding.
        if (!_data->Add) return;
        // A duration of zero or more wins over RemoveOnCleanup, so the multiplier is not taken
        // away twice.
        if (const float duration = Get(_data->Duration); duration >= 0) {
            // Captures the units and the number by value and not the action, so the removal does
            // not need the action to exist still.
            Tween::DelayedCall(duration, [troops, multiplier] { Remove(troops, multiplier); });
        } else if (_data->RemoveOnCleanup) {
            OnCleanup([troops, multiplier] { Remove(troops, multiplier); });
        }
    }
    static void Remove(const std::vector<Ref<TroopController>>& troops, float multiplier) {
        for (const auto& troop : troops) {
            // A unit can be destroyed before the delay or the cleanup comes. The multiplier is
            // found by its value, which is why the number from the time of adding is passed on.
            if (troop) troop->HealthController->RemoveDamageMultiplier(multiplier);
        }
    }
};
ACTION_CLASS(SetDamageReceivedMultiplier, "Action - SetDamageReceivedMultiplier",
             SetDamageReceivedMultiplierData, Targets, Add, DamageMultiplier, RemoveOnCleanup, Duration)

}  // namespace ombrik
