// Actions that change a unit's stats, skills and target.

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Action.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/gear/GearController.h"
#include "platform/core/Log.h"

namespace ombrik {

// Stats. The modifier lies on the blackboard afterwards, where the second action finds it again.

namespace {

using StatHolders = std::vector<Ref<IStatHolder>>;

// One holder for each unit that the parameter yields, in the same order; no units give an empty
// list, and the actions below then change nothing.
StatHolders HoldersAt(const TargetParameter& units, const ParametersContainer& parameters) {
    StatHolders holders;
    for (const auto& troop : units.GetTargets(parameters)) holders.emplace_back(troop->StatsModule.get());
    return holders;
}
// A gear that isn't on the blackboard gives an empty list, so the action passes without an error.
StatHolders HoldersAt(const GearControllerParameter& key, const ParametersContainer& parameters) {
    const auto gear = parameters.GetParameter(key);
    return gear ? StatHolders{gear->StatHolder()} : StatHolders();
}
// None if the performer has been destroyed, as when a projectile outlives its unit.
StatHolders Self(const ActionReferences& references) {
    return references.StatHolder ? StatHolders{references.StatHolder} : StatHolders();
}

}  // namespace

// Holds what setting a modifier needs, whatever it is set on. SetStatModifierAction knows only
// this base, and the classes made by STAT_MODIFIER add the target and answer GetTargets.
class ASetStatModifierActionData : public AActionData {
    DESCRIBED_CLASS(ASetStatModifierActionData, AActionData)
public:
    virtual StatHolders GetTargets(const ParametersContainer& parameters) const = 0;
    StatNames Stat{};
    bool OnSelf = false;  // otherwise on the targets
    // The amount and the type are read when the action runs, so earlier actions can still compute
    // them.
    OptionalDoubleParameter StatAmountInput;
    OptionalStatModTypeParameter StatModifierTypeInput = StatModType::Flat;
    StatModifierParameter StatModifierOutput;
    bool RemoveOnCleanup = false;  // in case the skill is interrupted before it removes the modifier itself
    // In seconds, whatever becomes of the performer; negative: until another action removes it.
    OptionalFloatParameter Duration = -1;
};
DESCRIBE(ASetStatModifierActionData, Stat, OnSelf, StatAmountInput, StatModifierTypeInput, StatModifierOutput,
         RemoveOnCleanup, Duration)
class SetStatModifierAction : public AAction<ASetStatModifierActionData> {
    using Live::Live;
    // Adds one shared modifier to all holders and then publishes it. Since RemoveModifier is given
    // that same object, a later RemoveStatModifierAction can take it from all of them with a
    // single blackboard entry.
    void Act() override {
        const auto modifier = std::make_shared<StatModifier>(
            Get(_data->StatAmountInput), Get(_data->StatModifierTypeInput), _references.Source.Get());
        // With OnSelf the target input isn't read at all.
        const auto holders = _data->OnSelf ? Self(_references) : _data->GetTargets(*_parameters);
        for (const auto& holder : holders) holder->Stats().AddModifier(_data->Stat, modifier);
        // Set even when there was no holder, so an action that reads the output finds a modifier
        // in any case.
        Set(_data->StatModifierOutput, modifier);
        // Captures everything by value, because a delayed call can come after the action and its
        // data are gone. Keeping the holders found now also means that the removal reaches the
        // same units even if the blackboard names others by then.
        const auto remove = [holders, modifier, stat = _data->Stat] {
            for (const auto& holder : holders) {
                // A holder may have been destroyed between adding and removing.
                if (holder) holder->Stats().RemoveModifier(stat, modifier);
            }
        };
        if (_data->RemoveOnCleanup) OnCleanup(remove);
        // The delayed call isn't tied to the cleanup, so the modifier ends on time even if the
        // skill was interrupted. A duration of 0 still goes through DelayedCall, while the default
        // of -1 sets no limit. With RemoveOnCleanup set too, both ways are registered and
        // whichever comes first ends the effect.
        if (const float duration = Get(_data->Duration); duration >= 0) Tween::DelayedCall(duration, remove);
    }
};

// The counterpart for removal. Stat and OnSelf have to match the action that added the modifier,
// since the removal looks under that stat and on those holders only.
class ARemoveStatModifierActionData : public AActionData {
    DESCRIBED_CLASS(ARemoveStatModifierActionData, AActionData)
public:
    virtual StatHolders GetTargets(const ParametersContainer& parameters) const = 0;
    StatNames Stat{};
    bool OnSelf = false;
    StatModifierParameter StatModifierInput;
};
DESCRIBE(ARemoveStatModifierActionData, Stat, OnSelf, StatModifierInput)
class RemoveStatModifierAction : public AAction<ARemoveStatModifierActionData> {
    using Live::Live;
    // The targets are determined anew here: a unit that has left the target parameter since the
    // modifier was added isn't reached, unlike with RemoveOnCleanup or Duration.
    void Act() override {
        for (const auto& holder : _data->OnSelf ? Self(_references) : _data->GetTargets(*_parameters))
            holder->Stats().RemoveModifier(_data->Stat, Get(_data->StatModifierInput));
    }
};

// Each for units and for a gear of the board.
#define STAT_MODIFIER(Data, Base, Target, Action, LogName)                             \
    class Data : public Base {                                                         \
        AUTHORED_CLASS(Data, Base)                                                     \
        StatHolders GetTargets(const ParametersContainer& parameters) const override { \
            return HoldersAt(TargetInput, parameters);                                 \
        }                                                                              \
        Target TargetInput;                                                            \
    };                                                                                 \
    ACTION_CLASS(Action, LogName, Data, TargetInput)
// The type of TargetInput picks the matching HoldersAt overload at compile time. The unit and the
// gear variant therefore share one action class and one log name and differ only in their data.
STAT_MODIFIER(SetStatModifierActionData, ASetStatModifierActionData, TargetParameter, SetStatModifierAction,
              "Action - SetStatModifierAction")
STAT_MODIFIER(SetGearStatModifierActionData, ASetStatModifierActionData, GearControllerParameter,
              SetStatModifierAction, "Action - SetStatModifierAction")
STAT_MODIFIER(RemoveStatModifierActionData, ARemoveStatModifierActionData, TargetParameter,
              RemoveStatModifierAction, "Action - RemoveStatModifierAction")
STAT_MODIFIER(RemoveGearStatModifierActionData, ARemoveStatModifierActionData, GearControllerParameter,
              RemoveStatModifierAction, "Action - RemoveStatModifierAction")
#undef STAT_MODIFIER

// Skills

class AddSkillData : public AActionData {
    AUTHORED_CLASS(AddSkillData, AActionData)
    TargetParameter Target;
    // The namespace is needed because the member has the same name as its type. OnRead demands a
    // value, so Act can pass it on without a test.
    std::shared_ptr<const ombrik::SkillData> SkillData;
    bool AddFirst = true;  // before all others; a unit uses the first one that it can
    void OnRead() const { Require(SkillData, "skillData"); }
};
class AddSkill : public AAction<AddSkillData> {
    using Live::Live;
    void Act() override {
        for (const auto& troop : TroopsAt(_data->Target))
            troop->AIModule->AddSkill(_data->SkillData, _data->AddFirst);
    }
};
ACTION_CLASS(AddSkill, "Action - add skill", AddSkillData, Target, SkillData, AddFirst)

class RemoveSkillData : public AActionData {
    AUTHORED_CLASS(RemoveSkillData, AActionData)
    std::string SkillName;
    // Passed on to the module; turn it off where the skill may rightly be missing.
    bool LogIfNotFound = true;
    TargetParameter Target;
};
class RemoveSkill : public AAction<RemoveSkillData> {
    using Live::Live;
    void Act() override {
        for (const auto& troop : TroopsAt(_data->Target))
            troop->AIModule->RemoveSkill(_data->SkillName, _data->LogIfNotFound);
    }
};
ACTION_CLASS(RemoveSkill, "Action - remove skill", RemoveSkillData, SkillName, LogIfNotFound, Target)

class CancelSkillActionData : public AActionData {
    AUTHORED_CLASS(CancelSkillActionData, AActionData)
    TargetParameter TargetInput;
};
class CancelSkillAction : public AAction<CancelSkillActionData> {
    using Live::Live;
    // Dead units are skipped, since a target list can still hold units that died after it was
    // filled.
    void Act() override {
        for (const auto& troop : TroopsAt(_data->TargetInput)) {
            if (troop->IsAlive()) troop->CancelSkill();
        }
    }
};
ACTION_CLASS(CancelSkillAction, "Action - Cancel skill", CancelSkillActionData, TargetInput)

class SkillCooldownActionData : public AActionData {
    AUTHORED_CLASS(SkillCooldownActionData, AActionData)
    std::string SkillId;
};
class SkillCooldownAction : public AAction<SkillCooldownActionData> {
    using Live::Live;
    // Works on the performer only, whose source has to be a TroopAIModule. A source of another
    // kind and an unknown id both end at the error below; neither stops the sequence by itself.
    void Act() override {
        const auto module = _references.Source.As<TroopAIModule>();
        if (const auto skill = module ? module->GetSkill(_data->SkillId) : nullptr)
            return skill->LaunchCooldown();
        Log::Error("No skill " + _data->SkillId + " whose cooldown could begin.");
    }
};
ACTION_CLASS(SkillCooldownAction, "Action - skill cooldown", SkillCooldownActionData, SkillId)

// Targets

class TargetingActionData : public AActionData {
    AUTHORED_CLASS(TargetingActionData, AActionData)
    std::shared_ptr<const ITargeting> Targeting;
    void OnRead() const { Require(Targeting, "targeting"); }
};
class TargetingAction : public AAction<TargetingActionData> {
    using Live::Live;
    // The search gets the source to look from and the blackboard to work with. Its return value
    // isn't used, so the action ends in the same way whether or not a target was found.
    void Act() override {
        if (const auto source = _references.Source.As<ITargetingSource>())
            _data->Targeting->TryFindTarget(*source, *_parameters);
        else if (_references.Source)  // a projectile may arrive after its unit has been destroyed
            Log::Error("Can not apply targeting action if the action source is not a targeting source!");
    }
};
ACTION_CLASS(TargetingAction, "Action - TargetingAction", TargetingActionData, Targeting)

class RefreshTargetData : public AActionData {
    AUTHORED_CLASS(RefreshTargetData, AActionData)
    TargetParameter Targets;
    // Demands an explicit parameter, so data that leaves the targets out is caught on reading and
    // not during a fight.
    void OnRead() const { Require(Targets.GetUsedParameter(), "targets"); }
};
class RefreshTarget : public AAction<RefreshTargetData> {
    using Live::Live;
    void Act() override {
        for (const auto& troop : TroopsAt(_data->Targets)) troop->RefreshTarget();
    }
};
ACTION_CLASS(RefreshTarget, "Action - RefreshTarget", RefreshTargetData, Targets)

// The index of the lowest threshold that the health has ever reached; -1 for none.
class RefreshLowestHealthThresholdReachedData : public AActionData {
    AUTHORED_CLASS(RefreshLowestHealthThresholdReachedData, AActionData)
    TroopParameter Target;
    OptionalDoubleArrayParameter HealthThresholds;  // the highest first
    IntParameter IndexOutput;
};
class RefreshLowestHealthThresholdReached : public AAction<RefreshLowestHealthThresholdReachedData> {
    using Live::Live;
    // With thresholds 75, 50, 25 and a health of 40, the first threshold below the health is 25 at
    // index 2, so the result is 1, the index of 50. A health of 80 gives -1, and 10 lies above
    // none, so the end position 3 gives 2. A health equal to a threshold counts as having reached
    // it. The thresholds must fall and use the scale of GetHealthPercentage.
    void Act() override {
        const auto thresholds = Get(_data->HealthThresholds);
        const double health = Get(_data->Target)->HealthController->GetHealthPercentage();
        const auto above =
            std::ranges::find_if(thresholds, [&](double threshold) { return health > threshold; });
        int reached = -1;
        // Resets the value after a failed read, whatever the call left in it; that is the normal
        // case on the first run.
        if (!_parameters->TryGetParameter(_data->IndexOutput, reached)) reached = -1;
        // The maximum keeps healing from taking a reached threshold back: after index 1, a unit
        // healed to full health stays at 1.
        Set(_data->IndexOutput, std::max(reached, static_cast<int>(above - thresholds.begin()) - 1));
    }
};
ACTION_CLASS(RefreshLowestHealthThresholdReached, "Action - RefreshLowestHealthThresholdReached",
             RefreshLowestHealthThresholdReachedData, Target, HealthThresholds, IndexOutput)

}  // namespace ombrik
