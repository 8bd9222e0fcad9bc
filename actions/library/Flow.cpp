// Control flow: groups, branches, loops, waits and reactions.

#include "actions/library/Health.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/conditions/Condition.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/triggers/Trigger.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "common/names/ItemNames.h"
#include "common/utility/WeightExtensions.h"
#include "framework/sequences/SequenceService.h"
#include "items/balancing/DataProvider.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Random.h"

namespace ombrik {

namespace {

// Gives a run its own action objects, bound to the given blackboard, so that the list passed in
// stays unused and can serve as the pattern for the next run.
ActionList Copies(const ActionList& actions, const std::shared_ptr<ParametersContainer>& parameters) {
    return ActionExtensions::Copy(actions, parameters);
}

// Lets actions run as if this unit performed them: the references are its own modules, and the
// blackboard is that of its AI module. The unit must have an AI module, since its parameters are
// read here.
LiveContext ContextOf(TroopController& troop) {
    return {{troop.AIModule.get(), &troop, troop.StatsModule.get()}, troop.AIModule->Parameters};
}

}  // namespace

class ActionGroupData : public AActionData {
    AUTHORED_CLASS(ActionGroupData, AActionData)
    std::string Name;
    ActionDataList Actions;
};
class ActionGroup : public ACompositeAction<ActionGroupData> {
    using Live::Live;
    const Children _actions = CreateChildren(_data->Actions);
    std::string Name() const override { return "Action - ActionGroup (" + _data->Name + ")"; }
    // Runs the children themselves and not copies, unlike the loops below that need fresh objects
    // for each pass.
    Task<> Execute() override { return ExecuteActionsAsync(_actions); }
};
ACTION_CLASS(ActionGroup, "Action - ActionGroup", ActionGroupData, Name, Actions)

class ConditionalActionData : public AActionData {
    AUTHORED_CLASS(ConditionalActionData, AActionData)
    std::shared_ptr<const IConditionData> Condition;
    ActionDataList ActionsOnTrue, ActionsOnFalse;
    void OnRead() const { Require(Condition, "condition"); }
};
class ConditionalAction : public ACompositeAction<ConditionalActionData> {
    using Live::Live;
    const Children _actionsOnTrue = CreateChildren(_data->ActionsOnTrue);
    const Children _actionsOnFalse = CreateChildren(_data->ActionsOnFalse);
    std::shared_ptr<ICondition> _condition = _data->Condition->Create({_references, _parameters});
    // A condition is bound to the blackboard it was created with. Without a new one, the copy
    // would go on asking the original's condition about the original's values.
    void OnCopied() override {
        CompositeActionBase::OnCopied();
        _condition = _data->Condition->Create({_references, _parameters});
    }
    Task<> Execute() override {
        // The condition is asked once, at the start. If it changes while a branch runs, the action
        // does not switch to the other branch.
        return ExecuteActionsAsync(_condition->CheckOnce() ? _actionsOnTrue : _actionsOnFalse);
    }
};
ACTION_CLASS(ConditionalAction, "Action - ConditionalAction", ConditionalActionData, Condition, ActionsOnTrue,
             ActionsOnFalse)

class ForeachTargetData : public AActionData {
    AUTHORED_CLASS(ForeachTargetData, AActionData)
    ActionDataList Actions;
    TroopListParameter Targets;
    TroopParameter IteratingTarget;
};
class ForeachTarget : public ACompositeAction<ForeachTargetData> {
    using Live::Live;
    const Children _actions = CreateChildren(_data->Actions);
    Task<> Execute() override {
        const auto targets = Get(_data->Targets);
        if (!targets) co_return;
        // Loops over a copy of the list, because the actions can change the one on the blackboard
        // while this coroutine is suspended.
        for (const auto& target : std::vector(*targets)) {
            if (Cancellation.IsCancelled()) break;
            if (!target) continue;  // destroyed since it was listed
            // Must be written before the actions start, since this is how they learn which target
            // is theirs. After the loop it still holds the last target that was visited.
            Set(_data->IteratingTarget, target);
            // Each target gets fresh copies of the actions. Awaiting them keeps the passes one
            // after another, so the next target does not replace IteratingTarget while this pass
            // still reads it.
            co_await ExecuteActionsAsync(Copies(ListOf(_actions), _parameters));
        }
    }
};
ACTION_CLASS(ForeachTarget, "Action - ForeachTarget", ForeachTargetData, Actions, Targets, IteratingTarget)

struct PossibleAction {
    DESCRIBED_RECORD(PossibleAction)
    ActionDataList Actions;
    OptionalFloatParameter Weight;
};
class RandomActionData : public AActionData {
    AUTHORED_CLASS(RandomActionData, AActionData)
    std::vector<PossibleAction> PossibleActions;
};
DESCRIBE(PossibleAction, Actions, Weight)
class RandomAction : public ACompositeAction<RandomActionData> {
    using Live::Live;
    // Holds one list for each possible action, in the same order, even if a list is empty: Execute
    // uses one index for both this vector and the data.
    const std::vector<Children> _possibleActions = [this] {
        std::vector<Children> lists;
        for (const PossibleAction& possible : _data->PossibleActions)
            lists.push_back(CreateChildren(possible.Actions));
        return lists;
    }();
    Task<> Execute() override {
        WeightedDictionary<int> weights;
        for (std::size_t i = 0; i < _possibleActions.size(); ++i) {
            const float weight = Get(_data->PossibleActions[i].Weight);
            // Entries without a positive weight cannot be picked. The index is stored with the
            // weight, so skipping does not shift the others: weights 3, 0 and 1 become (0, 3) and
            // (2, 1), and a pick of 2 still means the third list.
            if (weight > 0) weights.emplace_back(static_cast<int>(i), weight);
        }
        const auto picked = WeightExtensions::PickWeightedRandom(weights);
        // Without a pick the action ends at once and runs nothing.
        if (!picked) return Task<>::Completed();
        return ExecuteActionsAsync(Copies(ListOf(_possibleActions[*picked]), _parameters));
    }
};
ACTION_CLASS(RandomAction, "Action - RandomAction", RandomActionData, PossibleActions)

// Does something with the chance that the balancing table has for a perk: what a perk gives to units runs on their
// blackboards, which know nothing of the perk.
class PerkChanceData : public AActionData {
    AUTHORED_CLASS(PerkChanceData, AActionData)
    ItemNames Perk = ItemNames::UNDEFINED;
    std::string Value;  // the name of the percent, such as "Percent1"
    ActionDataList Actions;
};
class PerkChance : public ACompositeAction<PerkChanceData> {
    using Live::Live;
    const Children _actions = CreateChildren(_data->Actions);
    Task<> Execute() override {
        const double percent = GetDataProvider()->Perks().GetNumber(_data->Perk, _data->Value);
        // With a percent of 25, the actions run if the number drawn from 0 to 100 is at most 25.
        // Zero is ruled out first, because a draw of exactly 0 would otherwise let it through.
        if (percent <= 0 || Random::Shared().Float(0, 100) > percent) return Task<>::Completed();
        return ExecuteActionsAsync(Copies(ListOf(_actions), _parameters));
    }
};
ACTION_CLASS(PerkChance, "Action - PerkChance", PerkChanceData, Perk, Value, Actions)

class WaitActionData : public AActionData {
    AUTHORED_CLASS(WaitActionData, AActionData)
    LengthParameter Duration;  // seconds
};
class WaitAction : public AAction<WaitActionData> {
    using Live::Live;
    Task<> Execute() override { return Wait(Get(_data->Duration)); }
};
ACTION_CLASS(WaitAction, "Action - WaitAction", WaitActionData, Duration)

class RepeatActionData : public AActionData {
    AUTHORED_CLASS(RepeatActionData, AActionData)
    ActionDataList Actions;
    OptionalIntParameter RepeatCount;
    LengthParameter RepeatDelay;  // seconds between two passes
    FloatParameter WaitDurationOutput;
};
class RepeatAction : public ACompositeAction<RepeatActionData> {
    using Live::Live;
    // Remembered from the time of creation, because the guard object that sets the flag is gone
    // when Execute calls CreatePass. Without it, attacks that are made anew for a pass would get
    // on-hit actions although they belong to a hit.
    const bool _isForHits = MakingHitActions::IsNow();
    // Made with the stats at creation. CreatePass falls back on these when the stat holder no
    // longer exists.
    const Children _actions = CreateChildren(_data->Actions);
    // Uses the unit's present stats; if the unit is gone, as with a projectile, those at the time of the launch.
    ActionList CreatePass() const {
        if (!_references.StatHolder) return Copies(ListOf(_actions), _parameters);
        // Restores the flag while the actions are created. With false it changes nothing, since
        // the guard combines its argument with the present flag and does not clear it.
        const MakingHitActions making(_isForHits);
        return CreateActions(_data->Actions);
    }
    Task<> Execute() override {
        const int count = Get(_data->RepeatCount);
        const float delay = Get(_data->RepeatDelay);
        // Made only once, since all passes read the same values.
        const ActionList made = CreatePass();
        for (int pass = 0; pass < count && !Cancellation.IsCancelled(); ++pass) {
            // Waits before each pass but the first, so there is no delay after the last one.
            if (pass > 0) co_await Wait(delay);
            // The passes run copies, so the list in made keeps its initial state for the next
            // pass.
            co_await ExecuteActionsAsync(Copies(made, _parameters));
        }
        // The sum of the delays between the passes, without the time that the actions take
        // themselves. Three passes with a delay of 0.5 give 0.5 * 2 = 1 second.
        Set(_data->WaitDurationOutput, delay * static_cast<float>(count - 1));
    }
};
ACTION_CLASS(RepeatAction, "Action - RepeatAction", RepeatActionData, Actions, RepeatCount, RepeatDelay,
             WaitDurationOutput)

class WaitUntilData : public AActionData {
    AUTHORED_CLASS(WaitUntilData, AActionData)
    std::shared_ptr<const IConditionData> Condition;
    void OnRead() const { Require(Condition, "condition"); }
};
class WaitUntil : public AAction<WaitUntilData> {
    using Live::Live;
    Task<> Execute() override {
        const auto condition = _data->Condition->Create({_references, _parameters});
        // If the condition holds already, the action ends without waiting for a logic step.
        if (condition->CheckOnce()) return Task<>::Completed();
        // The function ends the wait by returning true. It holds the condition by shared pointer,
        // which keeps it alive as long as the wait needs it.
        return Steps([condition](float) { return condition->CheckOnce(); });
    }
};
ACTION_CLASS(WaitUntil, "Action - WaitUntil", WaitUntilData, Condition)

// Repeats the actions until the condition is true. That is checked in every logic step, but a pass that has
// begun is finished.
class WhileActionData : public AActionData {
    AUTHORED_CLASS(WhileActionData, AActionData)
    std::shared_ptr<const IConditionData> Condition;
    ActionDataList Actions;
    FloatParameter WaitDurationOutput;
    void OnRead() const { Require(Condition, "condition"); }
};
class WhileAction : public ACompositeAction<WhileActionData> {
public:
    using Live::Live;
    // Checks the condition here and not in Execute, which is suspended while a pass runs. Once
    // true, _hasFinished stays true for this run, so a condition that holds for a single step in
    // the middle of a pass still ends the loop after that pass.
    void Update(float step) override {
        try {
            // There is no condition until Execute has begun, so updates before that check nothing.
            if (_condition && !_hasFinished) _hasFinished = _condition->CheckOnce();
        } catch (...) {
            _failure = std::current_exception();  // the loop ends with it
            _hasFinished = true;
        }
        CompositeActionBase::Update(step);
    }

private:
    const Children _actions = CreateChildren(_data->Actions);
    std::shared_ptr<ICondition> _condition;
    bool _hasFinished = false;
    // Carries an exception from Update over to Execute, which throws it again after the loop, so
    // that it ends the action's own task.
    std::exception_ptr _failure;
    void OnCopied() override {
        CompositeActionBase::OnCopied();
        // Drops the condition shared with the original, which is bound to the original's
        // blackboard. Execute creates a new one and resets the other state too.
        _condition = nullptr;
    }
    Task<> Execute() override {
        _condition = _data->Condition->Create({_references, _parameters});
        // Checked before the first pass, so the actions do not run at all if the condition is true
        // from the start.
        _hasFinished = _condition->CheckOnce();
        _failure = nullptr;
        const double start = Clock::Time();
        while (!_hasFinished && !Cancellation.IsCancelled()) {
            co_await ExecuteActionsAsync(_actions);
            // Lets one logic step go by between two passes. Without this, actions that complete at
            // once would loop here forever, since Update would get no chance to check the
            // condition.
            if (!_hasFinished) co_await Steps([](float) { return true; });
        }
        if (_failure) std::rethrow_exception(_failure);
        // The measured time from the first check to the end of the loop, passes and steps between
        // them included. A failure is thrown before this, so the output is then left as it was.
        Set(_data->WaitDurationOutput, static_cast<float>(Clock::Time() - start));
    }
};
ACTION_CLASS(WhileAction, "Action - while", WhileActionData, Condition, Actions, WaitDurationOutput)

// Stays active after its own end: each time the trigger fires, a copy of the actions runs.
class ActionsOnTriggerData : public AActionData {
    AUTHORED_CLASS(ActionsOnTriggerData, AActionData)
    std::shared_ptr<const ITriggerData> Trigger;
    OptionalActionListParameter Actions;
    OptionalIntParameter MaxNumberOfExecutions = -1;  // below 1: no limit
    TroopParameter OverrideSource;                    // performs the actions instead
    void OnRead() const { Require(Trigger, "trigger"); }
};
class ActionsOnTrigger : public ACompositeAction<ActionsOnTriggerData> {
public:
    using Live::Live;
    // A copy has its own trigger.
    ActionsOnTrigger(const ActionsOnTrigger& original)
        : Live(original),
          _remainingNumberOfExecutions(original._remainingNumberOfExecutions),
          _originalActions(original._originalActions) {}
    void Cleanup() override {
        CompositeActionBase::Cleanup();
        Unhook();
    }

private:
    // Read when the action is made. A copy takes over what the original has left, not the full
    // number.
    int _remainingNumberOfExecutions = Get(_data->MaxNumberOfExecutions);
    // Must stay declared above _originalActions, whose initializer calls InitActions and so reads
    // this context.
    LiveContext _context{_references, _parameters};  // in which the actions run
    // With OverrideSource the list stays empty here, because the performer is looked up only in
    // Act, which then creates the actions for it.
    ActionList _originalActions = _data->OverrideSource ? ActionList() : InitActions();
    std::weak_ptr<ITrigger> _trigger;  // owned by its source; the trigger itself owns this action
    Connection _firing;

    ActionList InitActions() const {
        const auto actions = Get(_data->Actions);
        return actions ? ActionExtensions::CreateActions(*actions, _context) : ActionList();
    }
    // The context has to change first, so that the pattern actions and the trigger made later in
    // Act use the copy's own blackboard.
    void OnCopied() override {
        CompositeActionBase::OnCopied();
        _context = {_references, _parameters};
        _originalActions = Copies(_originalActions, _parameters);
    }
    void Act() override {
        if (_data->OverrideSource) {
            // If the override gives no unit, the context stays as it was and the actions run for
            // this action's own performer.
            if (const auto troop = Get(_data->OverrideSource)) _context = ContextOf(*troop);
            _originalActions = InitActions();
        }
        const std::shared_ptr<ITrigger> trigger = _data->Trigger->Create(_context);
        // Stored before Hook: a trigger that fires at once and has one execution allowed gets to
        // Unhook during that call, which finds it through this pointer.
        _trigger = trigger;
        _references.Source->AddTrigger(trigger);
        // Connected before Hook, because some triggers fire at once for what is there already.
        _firing = trigger->OnTriggered.Add([this, self = shared_from_this()](ITrigger&) { OnTriggered(); });
        trigger->Hook();
    }
    void OnTriggered() {
        // The actions may fire this trigger again, during this call.
        constexpr int deepest = 200;
        // Shared by all actions of this class, so reactions that fire each other's triggers in
        // turn are counted together. The call that finds 200 others still open runs nothing and
        // unhooks its own trigger.
        static int depth = 0;
        if (depth == deepest) {
            Log::Error("A reaction fires its own trigger without end. It is over.");
            return Unhook();
        }
        // Decided before the count goes down. A limit of 2 goes to 1 on the first firing, and the
        // second firing finds 1 and is the last. Zero and negative numbers are not counted down
        // and are not the last.
        const bool isLast = _remainingNumberOfExecutions == 1;
        if (_remainingNumberOfExecutions > 0) --_remainingNumberOfExecutions;
        // Each firing gets its own runner and copies, so one that comes while an earlier reaction
        // still runs does not disturb it.
        const auto runner = std::make_shared<ActionSequenceRunner>(
            Copies(_originalActions, _context.Parameters), "Action - ActionsOnTrigger");
        // Unhooked before the actions run, so that the last reaction cannot set off one more.
        if (isLast) Unhook();
        ++depth;
        Run(runner);
        --depth;
    }
    void Unhook() {
        // Emptying the member first makes a second call harmless, such as Cleanup after the last
        // execution. The local pointer keeps the trigger alive until the end, even when its source
        // lets go of it.
        const auto trigger = std::exchange(_trigger, {}).lock();
        if (!trigger) return;
        trigger->Unhook();
        // The source can be gone by the time of the cleanup, and then there is no list to remove
        // the trigger from.
        if (_references.Source) _references.Source->RemoveTrigger(trigger);
        _firing.Disconnect();
    }
};
ACTION_CLASS(ActionsOnTrigger, "Action - ActionsOnTrigger", ActionsOnTriggerData, Trigger, Actions,
             MaxNumberOfExecutions, OverrideSource)

// Kills all targets whose health is below that share.
class ExecuteActionData : public AActionData {
    AUTHORED_CLASS(ExecuteActionData, AActionData)
    TargetParameter Target;
    OptionalFloatParameter Threshold;
};
class ExecuteAction : public AAction<ExecuteActionData> {
    using Live::Live;
    void Act() override {
        const float threshold = Get(_data->Threshold);
        for (const auto& troop : TroopsAt(_data->Target)) {
            // The unit decides by the threshold, which is read once for all targets. It is then
            // killed outright, without an attack or a damage value.
            if (troop->CanBeExecuted(threshold)) troop->HealthController->KillThis();
        }
    }
};
ACTION_CLASS(ExecuteAction, "Action - ExecuteAction", ExecuteActionData, Target, Threshold)

}  // namespace ombrik
