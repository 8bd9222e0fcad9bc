// Conditions for skills and actions.

#include "battlefield/actions/conditions/Condition.h"

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopController.h"
#include "common/names/ItemNames.h"
#include "common/utility/OperatorExtension.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"

namespace ombrik {

namespace {

// Numbers and bools support each operator that IsValid knows. For other types an ordering operator
// such as "less" gives false.
template <class T>
bool Compare(ComparisonOperator op, const T& a, const T& b) {
    if constexpr (std::is_arithmetic_v<T>) {
        return ComparisonOperatorExtensions::IsValid(op, a, b);
    } else {  // units can only be compared for equality
        return op == ComparisonOperator::EQUAL ? a == b : op == ComparisonOperator::NOT_EQUAL && a != b;
    }
}

float GameTime() { return static_cast<float>(Clock::Time()); }

}  // namespace

// One line for each question that needs no more than its data.
#define CONDITION(Name, Check_, ...)             \
    class Name : public ACondition<Name##Data> { \
        using Live::Live;                        \
        bool Check() override { return Check_; } \
    };                                           \
    LIVE_CLASS(Name, Name##Data __VA_OPT__(, ) __VA_ARGS__)

class AlwaysTrueData : public AConditionData {
    AUTHORED_CLASS(AlwaysTrueData, AConditionData)
};
CONDITION(AlwaysTrue, true)

// Groups

class AGroupConditionData : public AConditionData {
    DESCRIBED_CLASS(AGroupConditionData, AConditionData)

public:
    // Null entries are allowed here, as the group skips them when it creates its parts.
    std::vector<std::shared_ptr<const IConditionData>> Conditions;
};
DESCRIBE(AGroupConditionData, Conditions)

// While the group is enabled, its parts are too. It checks itself again whenever one of them changes.
class AGroupCondition : public ConditionBase {
public:
    // For a group that is not enabled, the parts are enabled just for this question. The guard
    // calls the overriding Disable, which switches the parts off again, while
    // ConditionBase::Disable returns at once because the group itself was never enabled.
    bool CheckOnce() override {
        if (IsEnabled()) return ConditionBase::CheckOnce();
        const DisabledAfterwards afterwards{*this};
        for (const auto& child : _children) child->Enable();  // nobody has to follow the single parts
        // The result is computed before the guard is destroyed, so the parts still hold their
        // values while Check reads them.
        return Check();
    }
    // The parts go first, because ConditionBase::Enable ends with Check, and that reads their
    // cached values. In the opposite order the group would start from stale answers.
    void Enable() override {
        for (const auto& child : _children) child->Enable();
        ConditionBase::Enable();
    }
    // ConditionBase::Disable resets a value to false without raising OnValueChanged, so switching
    // such parts off doesn't make the still connected group check itself again.
    void Disable() override {
        for (const auto& child : _children) child->Disable();
        ConditionBase::Disable();
    }
    // A single part that depends on something else, such as time, means that the whole group has
    // to be asked regularly.
    bool AsksOnlyForKeys() const override {
        return std::ranges::all_of(_children, &ICondition::AsksOnlyForKeys);
    }

protected:
    AGroupCondition(const std::vector<std::shared_ptr<const IConditionData>>& children,
                    const LiveContext& context)
        : ConditionBase(context) {
        for (const auto& child : children) {
            if (child) _children.push_back(child->Create(context));
        }
    }
    // Any change of a part evaluates the whole group again, but the group raises its own event
    // only if its answer turns. If one of two false parts of an "and" becomes true, the group
    // stays false and silent.
    void Hook() override {
        for (const auto& child : _children) On(child->OnValueChanged, [this](bool) { Recheck(); });
    }
    std::vector<std::shared_ptr<ICondition>> _children;
};

class AndGroupConditionData : public AGroupConditionData {
    AUTHORED_CLASS(AndGroupConditionData, AGroupConditionData)
};
class AndGroupCondition : public AGroupCondition {
public:
    AndGroupCondition(const std::shared_ptr<const AndGroupConditionData>& data, const LiveContext& context)
        : AGroupCondition(data->Conditions, context) {}

private:
    // A group without parts is true, as all_of is true for an empty range.
    bool Check() override { return std::ranges::all_of(_children, &ICondition::Value); }
};
LIVE_CLASS(AndGroupCondition, AndGroupConditionData)

class OrGroupConditionData : public AGroupConditionData {
    AUTHORED_CLASS(OrGroupConditionData, AGroupConditionData)
};
class OrGroupCondition : public AGroupCondition {
public:
    OrGroupCondition(const std::shared_ptr<const OrGroupConditionData>& data, const LiveContext& context)
        : AGroupCondition(data->Conditions, context) {}

private:
    // A group without parts is false, as any_of is false for an empty range.
    bool Check() override { return std::ranges::any_of(_children, &ICondition::Value); }
};
LIVE_CLASS(OrGroupCondition, OrGroupConditionData)

class NotData : public AConditionData {
    AUTHORED_CLASS(NotData, AConditionData)
    std::shared_ptr<const IConditionData> ConditionData;
    void OnRead() const { Require(ConditionData, "conditionData"); }
};
// A group of exactly one part, which reuses the enabling, hooking and disabling of the base.
class Not : public AGroupCondition {
public:
    Not(const std::shared_ptr<const NotData>& data, const LiveContext& context)
        : AGroupCondition({data->ConditionData}, context) {}

private:
    // Index 0 needs the condition in the data to be present, since the base constructor leaves out
    // null ones.
    bool Check() override { return !_children[0]->Value(); }
};
LIVE_CLASS(Not, NotData, ConditionData)

// Values

template <class T>
class GenericParameterComparisonData : public AConditionData {
public:
    // The type is qualified because the field has the same name and hides it inside the class.
    ombrik::ComparisonOperator ComparisonOperator{};
    AGenericParameter<T> Parameter;
    // Either a fixed value or a key of the blackboard. The key wins if there is one.
    AGenericOptionalParameter<T> Value;
};
// One implementation serves the float, double, int and bool data classes below. Each of them fixes
// T for both sides, so no conversion takes place between the two operands.
template <class TData>
class ParameterComparison : public ACondition<TData> {
public:
    using ACondition<TData>::ACondition;

private:
    bool Check() override {
        const TData& data = *this->_data;
        // A key that nobody has set takes part with the default of its type. An unset int is
        // therefore equal to 0; use IsParameterSet to tell the two apart.
        return Compare(data.ComparisonOperator, this->Get(data.Parameter), this->Get(data.Value));
    }
};

#define COMPARISON(Data, T)                                 \
    class Data : public GenericParameterComparisonData<T> { \
        AUTHORED_CLASS(Data, AConditionData)                \
    };                                                      \
    LIVE_CLASS(ParameterComparison<Data>, Data, ComparisonOperator, Parameter, Value)
COMPARISON(FloatParameterComparisonData, float)
COMPARISON(DoubleParameterComparisonData, double)
COMPARISON(IntParameterComparisonData, int)
COMPARISON(BoolParameterComparisonData, bool)
#undef COMPARISON

class TroopParameterComparisonData : public AConditionData {
    AUTHORED_CLASS(TroopParameterComparisonData, AConditionData)
    ombrik::ComparisonOperator ComparisonOperator{};
    TroopParameter Parameter, Value;
};
// Without a unit at Parameter the answer is false, even for NOT_EQUAL. Value may be missing: an
// existing unit then compares as different from it.
CONDITION(TroopParameterComparison,
          Get(_data->Parameter) &&
              Compare(_data->ComparisonOperator, Get(_data->Parameter), Get(_data->Value)),
          ComparisonOperator, Parameter, Value)

class IsParameterSetData : public AConditionData {
    AUTHORED_CLASS(IsParameterSetData, AConditionData)
    AParameter Parameter;
};
class IsParameterSet : public ACondition<IsParameterSetData> {
public:
    using Live::Live;
    // The answer depends on the presence of the key alone, not on its value, so setting or
    // removing the key is the one thing that can change it.
    bool AsksOnlyForKeys() const override { return true; }

private:
    // A key that was set to 0, false or null still counts as set.
    bool Check() override { return _parameters->IsParameterSet(_data->Parameter); }
};
LIVE_CLASS(IsParameterSet, IsParameterSetData, Parameter)

class HasOrbsData : public AConditionData {
    AUTHORED_CLASS(HasOrbsData, AConditionData)
    OrbListParameter OrbsInput;
};
// Both a missing list and an empty one count as having no orbs.
CONDITION(HasOrbs, Get(_data->OrbsInput) && !Get(_data->OrbsInput)->empty(), OrbsInput)

class ListContainsTargetData : public AConditionData {
    AUTHORED_CLASS(ListContainsTargetData, AConditionData)
    TroopListParameter List;
    TroopParameter Target;
};
// The list is tested first, because it is dereferenced for the search. A missing list contains
// nothing.
CONDITION(ListContainsTarget,
          Get(_data->List) && std::ranges::count(*Get(_data->List), Get(_data->Target)) > 0, List, Target)

// Time

class TimeComparisonData : public AConditionData {
    AUTHORED_CLASS(TimeComparisonData, AConditionData)
    ombrik::ComparisonOperator ComparisonOperator{};
    OptionalFloatParameter ValueComparedToTime;
};
// No event announces that time passes, so Value stays as it was last computed. A fresh answer
// comes from CheckOnce or another Enable.
CONDITION(TimeComparison, Compare(_data->ComparisonOperator, GameTime(), Get(_data->ValueComparedToTime)),
          ComparisonOperator, ValueComparedToTime)

class HasCooldownData : public AConditionData {
    AUTHORED_CLASS(HasCooldownData, AConditionData)
    FloatParameter CooldownInput;  // when it ends
};
// True once the cooldown is over, not while it runs. With an end at 12.5 it is false at 12.4 and
// true from 12.5 on. A key that was never set reads as 0, so the first use doesn't have to wait.
CONDITION(HasCooldown, GameTime() >= Get(_data->CooldownInput), CooldownInput)

// True some seconds after the start of the first combat that it sees.
class StartingCooldownData : public AConditionData {
    AUTHORED_CLASS(StartingCooldownData, AConditionData)
    OptionalFloatParameter StartingCooldown;
};
class StartingCooldown : public ACondition<StartingCooldownData> {
public:
    // Listens from its construction on and not in Hook, so a start of combat is noticed even while
    // the condition isn't enabled.
    StartingCooldown(std::shared_ptr<const StartingCooldownData> data, const LiveContext& context)
        : Live(std::move(data), context) {
        const auto states = GameStateManager::Instance();
        // Without a manager no combat is ever seen, and the condition stays false.
        if (!states) return;
        // The current state is taken over by hand, since the event reports only later changes. If
        // combat is already running, the time counts from now.
        OnStateChanged(states->CurrentGameState());
        _states = states->OnStateChanged.Add([this](GameState state) { OnStateChanged(state); });
    }

private:
    void OnStateChanged(GameState state) {
        _isInCombat = state == GameState::Combat;
        if (!_isInCombat) return;
        _startTime = GameTime();
        // When combat begins through the event, giving up the connection keeps the start time and
        // the flag fixed, whatever state follows.
        _states = {};
    }
    // With a start at 10 and a cooldown of 3 this turns true at 13. The cooldown is read at each
    // check, so a changed blackboard value moves that moment.
    bool Check() override { return _isInCombat && GameTime() >= _startTime + Get(_data->StartingCooldown); }

    ScopedConnection _states;
    bool _isInCombat = false;
    float _startTime = 0;
};
LIVE_CLASS(ombrik::StartingCooldown, StartingCooldownData, StartingCooldown)

// Health

class HealthThresholdData : public AConditionData {
    AUTHORED_CLASS(HealthThresholdData, AConditionData)
    ComparisonOperator Comparison{};
    FloatParameter Threshold;
};
// Compares the share of health left, not the points. Both numbers are cast before the division to
// keep the fraction: 50 of 200 is 0.25, so Threshold has to be a fraction too. The health is that
// of the stat holder in the references, not of a unit on the blackboard.
CONDITION(HealthThreshold,
          Compare(_data->Comparison,
                  static_cast<float>(_references.StatHolder->Health()) /
                      static_cast<float>(_references.StatHolder->MaxHealth()),
                  Get(_data->Threshold)),
          Comparison, Threshold)

class HasReachedNewHealthThresholdData : public AConditionData {
    AUTHORED_CLASS(HasReachedNewHealthThresholdData, AConditionData)
    TroopParameter Target;
    // Expected from high to low, because the check looks at one entry only, the one after the
    // index reached so far.
    OptionalDoubleArrayParameter HealthThresholds;
    // The index of the last threshold that was used up. This condition just reads it, so another
    // action has to store the new index, or the same threshold is reported again.
    OptionalIntParameter LowestHealthIndexReached;
};
class HasReachedNewHealthThreshold : public ACondition<HasReachedNewHealthThresholdData> {
    using Live::Live;
    bool Check() override {
        int reached = -1;
        // TryGetValue writes 0 into its output when the key is unset. Without the reset to -1,
        // index 0 would seem to be reached already and the first threshold would be skipped.
        if (!_data->LowestHealthIndexReached.TryGetValue(*_parameters, reached)) reached = -1;
        const auto thresholds = Get(_data->HealthThresholds);
        // A stored index of -1 gives 0, and 0 gives 1.
        const auto next = static_cast<std::size_t>(reached + 1);
        // The size is tested before the access. Once the last threshold has been reached, next
        // equals the size and the answer stays false.
        return next < thresholds.size() &&
               thresholds[next] >= Get(_data->Target)->HealthController->GetHealthPercentage();
    }
};
LIVE_CLASS(HasReachedNewHealthThreshold, HasReachedNewHealthThresholdData, Target, HealthThresholds,
           LowestHealthIndexReached)

// Targets

class DistanceComparisonData : public AConditionData {
    AUTHORED_CLASS(DistanceComparisonData, AConditionData)
    ombrik::ComparisonOperator ComparisonOperator{};
    OptionalFloatParameter ToCompare;
    TargetParameter TargetA, TargetB;
};
class DistanceComparison : public ACondition<DistanceComparisonData> {
    using Live::Live;
    // If either side has no position the answer is false, whatever the operator. A list counts
    // with its mean position. Between (3, 0, 4) and the origin the compared distance is 5.
    bool Check() override {
        Vec3 a, b;
        return _data->TargetA.TryGetTargetPosition(*_parameters, a) &&
               _data->TargetB.TryGetTargetPosition(*_parameters, b) &&
               Compare(_data->ComparisonOperator, (a - b).Length(), Get(_data->ToCompare));
    }
};
LIVE_CLASS(DistanceComparison, DistanceComparisonData, ComparisonOperator, ToCompare, TargetA, TargetB)

class IsTargetABossData : public AConditionData {
    AUTHORED_CLASS(IsTargetABossData, AConditionData)
    TroopParameter TargetOutput;
};
// A missing target is not a boss, and the test for it has to come first, as Category is called on
// the unit.
CONDITION(IsTargetABoss,
          Get(_data->TargetOutput) && Get(_data->TargetOutput)->Category() == TroopCategory::Boss,
          TargetOutput)

class IsTargetAStructureData : public AConditionData {
    AUTHORED_CLASS(IsTargetAStructureData, AConditionData)
    TroopParameter TargetOutput;
};
// A structure is recognized by its item ID, unlike a boss, which is recognized by its category.
CONDITION(IsTargetAStructure,
          Get(_data->TargetOutput) && Get(_data->TargetOutput)->ItemID() == ItemNames::GearStructure,
          TargetOutput)

class IsTargetOfFactionData : public AConditionData {
    AUTHORED_CLASS(IsTargetOfFactionData, AConditionData)
    TroopParameter Target;
    OptionalIntParameter Faction;  // the number of a FactionName; 0: any
};
class IsTargetOfFaction : public ACondition<IsTargetOfFactionData> {
    using Live::Live;
    bool Check() override {
        const auto faction = static_cast<FactionName>(Get(_data->Faction));
        // This comes before the unit is looked up, so "any faction" is true even without a target.
        if (faction == FactionName::NOT_ASSIGNED) return true;
        const auto troop = Get(_data->Target);
        // The faction hangs on the gear definition of the unit. If a link of that chain is missing
        // the answer is false, not an error.
        const auto gear = troop && troop->Troop ? troop->Troop->ScriptableGear : nullptr;
        return gear && gear->Faction && gear->Faction->ID == faction;
    }
};
LIVE_CLASS(IsTargetOfFaction, IsTargetOfFactionData, Target, Faction)

class IsTargetAllyData : public AConditionData {
    AUTHORED_CLASS(IsTargetAllyData, AConditionData)
    TargetParameter Targets;
};
// Ally is meant relative to the source: two units on the enemy side are allies of each other. One
// unit of the other side makes it false, while an empty set of targets gives true.
CONDITION(IsTargetAlly,
          std::ranges::all_of(TroopsAt(_data->Targets),
                              [&](const auto& troop) {
                                  return troop->IsAlly() == _references.Source->IsAlly();
                              }),
          Targets)

// Watches the targets that exist when the condition is enabled, so it can only become false.
class IsTargetAliveData : public AConditionData {
    AUTHORED_CLASS(IsTargetAliveData, AConditionData)
    TargetParameter Targeting;
};
class IsTargetAlive : public ACondition<IsTargetAliveData> {
    using Live::Live;
    void Hook() override {
        // Hook runs again after each Disable and Enable, so the count has to start anew. The old
        // handlers are gone by then, since Disable clears the connections.
        _aliveTargetsCount = 0;
        for (const auto& troop : TroopsAt(_data->Targeting)) {
            const auto health = troop->HealthController;
            // Units that are already dead are neither counted nor watched, so they can't lower the
            // count later.
            if (!health->IsAlive()) continue;
            ++_aliveTargetsCount;
            On(health->OnKilled, [this](auto&&...) {
                // The count has to drop before Recheck, which reads it. With three living targets
                // the answer turns false at the third kill.
                --_aliveTargetsCount;
                Recheck();
            });
        }
    }
    bool Check() override { return _aliveTargetsCount > 0; }
    int _aliveTargetsCount = 0;
};
LIVE_CLASS(IsTargetAlive, IsTargetAliveData, Targeting)

class IsTargetingValidData : public AConditionData {
    AUTHORED_CLASS(IsTargetingValidData, AConditionData)
    std::shared_ptr<const ITargeting> Targeting;
    void OnRead() const { Require(Targeting, "targeting"); }
};
class IsTargetingValid : public ACondition<IsTargetingValidData> {
    using Live::Live;
    // Runs the targeting anew at each check. It needs a source that can target; with another one
    // the condition logs an error and counts as false instead of raising.
    bool Check() override {
        if (const auto source = _references.Source.As<ITargetingSource>())
            return _data->Targeting->TryFindTarget(*source, *_parameters);
        Log::Error("Can not apply targeting condition if the condition source is not a targeting source!");
        return false;
    }
};
LIVE_CLASS(IsTargetingValid, IsTargetingValidData, Targeting)

#undef CONDITION

}  // namespace ombrik
