// Triggers: the events that start reactions.

#include "battlefield/actions/triggers/Trigger.h"

#include "actions/library/Projectiles.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/production/GearTroopSpawnerController.h"
#include "platform/motion/Tween.h"

namespace ombrik {

using TriggerDataList = std::vector<std::shared_ptr<const ITriggerData>>;

class AfterXSecondsTriggerData : public ATriggerData {
    AUTHORED_CLASS(AfterXSecondsTriggerData, ATriggerData)
    LengthParameter Duration;  // in seconds
};
// Fires once for each Hook, after the full duration. The delayed call holds a plain pointer to
// this trigger, so the tween must be killed before the trigger goes away, which the destructor
// does even if nobody has called Unhook.
class AfterXSecondsTrigger : public ATrigger<AfterXSecondsTriggerData> {
public:
    using Live::Live;
    ~AfterXSecondsTrigger() override { _time.Kill(); }
    void Hook() override {
        _time = Tween::DelayedCall(_duration, [this] { InvokeOnTriggered(); });
    }
    // Hook makes no connections to events, so stopping the tween is all there is to undo.
    void Unhook() override { _time.Kill(); }

private:
    // Read once, when the trigger is created. Later changes on the blackboard affect only triggers
    // created after them.
    const float _duration = Get(_data->Duration);
    Tween _time;
};
LIVE_CLASS(AfterXSecondsTrigger, AfterXSecondsTriggerData, Duration)

// Fires when any of its triggers fires.
class TriggerGroupData : public ATriggerData {
    AUTHORED_CLASS(TriggerGroupData, ATriggerData)
    TriggerDataList Triggers;
};
// The children are created in Hook and given up in Unhook, so another Hook starts with fresh ones
// that carry no state from the round before.
class TriggerGroup : public ATrigger<TriggerGroupData> {
public:
    using Live::Live;
    void Hook() override {
        // Set before the loop, because a child may fire inside its own Hook and a listener may
        // answer with Unhook, which clears the flag again.
        _isHooked = true;
        for (const auto& data : _data->Triggers) {
            if (!data) continue;
            const auto trigger = data->Create({_references, _parameters});
            // The child is stored and connected before it is hooked, so a firing during its Hook
            // is heard and an Unhook at that moment reaches it. The local pointer keeps it alive
            // when Unhook empties the list. The loop then stops, since children hooked after that
            // would stay active in a group that is no longer hooked.
            _triggers.push_back(trigger);
            On(trigger->OnTriggered, [this](ITrigger&) { InvokeOnTriggered(); });
            trigger->Hook();
            if (!_isHooked) return;  // a trigger has fired during Hook already
        }
    }
    void Unhook() override {
        _isHooked = false;
        TriggerBase::Unhook();
        // The member is emptied before the children are unhooked, so a nested call to Unhook
        // doesn't meet them again.
        for (const auto& trigger : std::exchange(_triggers, {})) trigger->Unhook();
    }

private:
    std::vector<std::shared_ptr<ITrigger>> _triggers;
    bool _isHooked = false;
};
LIVE_CLASS(TriggerGroup, TriggerGroupData, Triggers)

// Fires as often as its child, up to a limit. Hooking it again doesn't reset the count.
class RepeatTriggerData : public ATriggerData {
    AUTHORED_CLASS(RepeatTriggerData, ATriggerData)
    std::shared_ptr<const ITriggerData> Trigger;
    // Counts firings over the whole life of the trigger. With 0 nothing gets through.
    OptionalIntParameter Limit = -1;  // -1: none
    // If true, a new child replaces the old one after a firing. A child that fires once, such as
    // AfterXSecondsTrigger, needs this to repeat: with 2 seconds and a limit of 3 the trigger
    // fires after 2, 4 and 6 seconds. If false, the same child stays hooked and has to fire again
    // by itself.
    bool RecreateChildOnTrigger = true;
    // Hook uses the child's data without a check, so its presence is required when the content is
    // read.
    void OnRead() const { Require(Trigger, "trigger"); }
};
class RepeatTrigger : public ATrigger<RepeatTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        _childTrigger = _data->Trigger->Create({_references, _parameters});
        On(_childTrigger->OnTriggered, [this](ITrigger&) { OnChildTriggered(); });
        // Lets OnChildTriggered recognise a firing that happens inside the child's Hook.
        _isHooking = true;
        // The temporary copy keeps the child alive until its Hook returns, even if a firing leads
        // to Unhook, which clears the member.
        std::shared_ptr(_childTrigger)->Hook();
        _isHooking = false;
    }
    void Unhook() override {
        TriggerBase::Unhook();
        if (const auto child = std::exchange(_childTrigger, nullptr)) child->Unhook();
    }

private:
    void OnChildTriggered() {
        const auto self = shared_from_this();  // a listener may release this trigger
        // Read anew for each firing, so the limit can change on the blackboard in between. Both
        // tests of one firing use the same value, whatever the listeners write.
        const int limit = Get(_data->Limit);
        const auto isOver = [&] { return limit != -1 && _triggerCount >= limit; };
        if (isOver()) return;
        // Counted before the listeners run, so a firing that they cause in turn already sees the
        // new count. With a limit of 2 the second firing still gets through and then unhooks;
        // after another Hook the test above stops the third.
        ++_triggerCount;
        InvokeOnTriggered();
        // A listener may have unhooked this trigger in the meantime. Then _childTrigger is null,
        // and hooking again would revive a trigger that was meant to stop.
        if (isOver()) {
            Unhook();
        } else if (_data->RecreateChildOnTrigger && !_isHooking && _childTrigger) {
            // Not for a trigger that fires during Hook, since that would never end.
            Unhook();
            Hook();
        }
    }

    std::shared_ptr<ITrigger> _childTrigger;
    int _triggerCount = 0;
    bool _isHooking = false;
};
LIVE_CLASS(RepeatTrigger, RepeatTriggerData, Trigger, Limit, RecreateChildOnTrigger)

// Units

class TargetTroopsDeathTriggerData : public ATriggerData {
    AUTHORED_CLASS(TargetTroopsDeathTriggerData, ATriggerData)
    TargetParameter Targets;
};
class TargetTroopsDeathTrigger : public ATrigger<TargetTroopsDeathTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        // The units are looked up once, during Hook; those that come under the key later aren't
        // followed. Each unit has its own connection, so the trigger fires per death and doesn't
        // wait for the whole group.
        for (const auto& troop : TroopsAt(_data->Targets))
            On(troop->HealthController->OnKilled, [this](TroopHealthController&) { InvokeOnTriggered(); });
    }
};
LIVE_CLASS(TargetTroopsDeathTrigger, TargetTroopsDeathTriggerData, Targets)

class TargetTroopsTakeDamageTriggerData : public ATriggerData {
    AUTHORED_CLASS(TargetTroopsTakeDamageTriggerData, ATriggerData)
    TargetParameter Targets;
};
class TargetTroopsTakeDamageTrigger : public ATrigger<TargetTroopsTakeDamageTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        for (const auto& troop : TroopsAt(_data->Targets)) {
            // The parameter troop is the health controller that reports the change and hides the
            // unit of the loop.
            On(troop->HealthController->OnHealthChanged, [this](TroopHealthController& troop, double health) {
                // Healing and unchanged health are filtered out: 65 after 80 fires, 80 after 65
                // doesn't.
                if (health < troop.LastHealth()) InvokeOnTriggered();
            });
        }
    }
};
LIVE_CLASS(TargetTroopsTakeDamageTrigger, TargetTroopsTakeDamageTriggerData, Targets)

// Base of those that follow the units of whole sides, or of one gear.
class SideTrigger : public TriggerBase {
protected:
    using TriggerBase::TriggerBase;
    // The sides work as flags, so one value can stand for both. Allies come first, and a side
    // without a manager is skipped.
    static void ForEachSide(TroopSide sides, auto follow) {
        for (const TroopSide side : {TroopSide::ALLY, TroopSide::ENEMY}) {
            const auto manager = TroopHelper::GetCharacterManager(side == TroopSide::ALLY);
            if (Has(sides, side) && manager) follow(*manager);
        }
    }
    // Connects to what the gear releases, if that is units.
    void FollowGear(const GearControllerParameter& gear, auto released) {
        if (const auto spawner = Get(gear).As<GearTroopSpawnerController>())
            On(spawner->CharacterSpawned, released);
    }
    void Fire(const TroopParameter& output, TroopController& troop) {
        // The output is written first, because listeners read it while the trigger fires. The next
        // unit overwrites it.
        Set(output, &troop);
        InvokeOnTriggered();
    }
};

class TargetTroopSpawnsTriggerData : public ATriggerData {
    AUTHORED_CLASS(TargetTroopSpawnsTriggerData, ATriggerData)
    ombrik::TroopSide TroopSide{};
    bool ApplyOnAlreadySpawnedTroops = false;
    GearControllerParameter GearInput;  // only units that this gear releases
    TroopParameter TroopOutput;
};
class TargetTroopSpawnsTrigger : public Live<SideTrigger, TargetTroopSpawnsTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        // A gear takes precedence: TroopSide and ApplyOnAlreadySpawnedTroops have no effect then.
        if (_data->GearInput) {
            return FollowGear(_data->GearInput,
                              [this](TroopController& troop) { Fire(_data->TroopOutput, troop); });
        }
        ForEachSide(_data->TroopSide, [this](CharacterManager& side) {
            // Connected before the present units are reported, so a unit that spawns in reaction
            // to one of them isn't missed.
            On(side.OnCharacterSpawned, [this](TroopController& troop) { Fire(_data->TroopOutput, troop); });
            if (!_data->ApplyOnAlreadySpawnedTroops) return;
            // Goes over a copy, since a reaction may add or remove units, which would invalidate
            // the iteration.
            for (const auto& troop : std::vector(side.AllCharacters())) {
                if (troop) Fire(_data->TroopOutput, *troop);
            }
        });
    }
};
LIVE_CLASS(TargetTroopSpawnsTrigger, TargetTroopSpawnsTriggerData, TroopSide, ApplyOnAlreadySpawnedTroops,
           GearInput, TroopOutput)

class TroopsDeathTriggerData : public ATriggerData {
    AUTHORED_CLASS(TroopsDeathTriggerData, ATriggerData)
    ombrik::TroopSide TroopSide{};
    GearControllerParameter GearInput;  // only units that this gear has released, which are allies
    TroopParameter TroopOutput;
};
class TroopsDeathTrigger : public Live<SideTrigger, TroopsDeathTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        // Remembers what the gear releases from now on. Units that it released before the first
        // Hook are unknown here, and their deaths don't fire.
        FollowGear(_data->GearInput, [this](TroopController& troop) { _spawned.emplace_back(&troop); });
        ForEachSide(_data->GearInput ? TroopSide::ALLY : _data->TroopSide, [this](CharacterManager& side) {
            On(side.OnCharacterKilled, [this](TroopController& troop) {
                // Without a gear the list isn't consulted. With one, std::erase forgets the dead
                // unit and returns how many entries it removed, so 0 means that the unit came from
                // elsewhere.
                if (!_data->GearInput || std::erase(_spawned, &troop) > 0) Fire(_data->TroopOutput, troop);
            });
        });
    }

private:
    // Unhook leaves this list alone, so units released in an earlier round still count after
    // another Hook.
    std::vector<Ref<TroopController>> _spawned;  // those that the gear has released
};
LIVE_CLASS(TroopsDeathTrigger, TroopsDeathTriggerData, TroopSide, GearInput, TroopOutput)

// Projectiles

class AProjectileTriggerData : public ATriggerData {
    DESCRIBED_CLASS(AProjectileTriggerData, ATriggerData)
public:
    TargetParameter Targets;  // their projectiles are followed
    ProjectileParameter ProjectileOutput;
    ActionDataParameter ActionDataOutput;  // the action that has launched the projectile
    ProjectileContextParameter ContextOutput;
};
DESCRIBE(AProjectileTriggerData, Targets, ProjectileOutput, ActionDataOutput, ContextOutput)

class AProjectileTrigger : public TriggerBase {
protected:
    using TriggerBase::TriggerBase;
    using Launch = std::function<void(AProjectile&, const ProjectileActionData&)>;
    // Follows the units that are under Targets at the time of the call, and connects the same
    // function to each of them.
    void OnLaunched(const AProjectileTriggerData& data, const Launch& launched) {
        for (const auto& troop : TroopsAt(data.Targets)) On(troop->AIModule->OnProjectileLaunched, launched);
    }
    // Has to run before InvokeOnTriggered, so that reactions find the data of this projectile. The
    // next one overwrites it.
    void OutputData(const AProjectileTriggerData& data, AProjectile& projectile,
                    const ProjectileActionData& action) {
        Set(data.ProjectileOutput, projectile.shared_from_this());
        Set(data.ContextOutput, projectile.Context);
        // shared_from_this returns a pointer to a base type, hence the cast. The blackboard shares
        // ownership of the action's data and doesn't depend on the reference, which is passed in
        // for the call alone.
        Set(data.ActionDataOutput, std::static_pointer_cast<const IActionData>(action.shared_from_this()));
    }
};

class ProjectileLaunchTriggerData : public AProjectileTriggerData {
    AUTHORED_CLASS(ProjectileLaunchTriggerData, AProjectileTriggerData)
};
class ProjectileLaunchTrigger : public Live<AProjectileTrigger, ProjectileLaunchTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        OnLaunched(*_data, [this](AProjectile& projectile, const ProjectileActionData& action) {
            OutputData(*_data, projectile, action);
            InvokeOnTriggered();
        });
    }
};
LIVE_CLASS(ProjectileLaunchTrigger, ProjectileLaunchTriggerData)

class ProjectileCompleteTriggerData : public AProjectileTriggerData {
    AUTHORED_CLASS(ProjectileCompleteTriggerData, AProjectileTriggerData)
    Vector3Parameter ProjectilePositionOutput;
};
// Works in two stages: a launch by one of the targets adds a handler to that projectile, and the
// handler fires the trigger when the flight is complete. Several projectiles can be in flight at
// once, each with its own handler.
class ProjectileCompleteTrigger : public Live<AProjectileTrigger, ProjectileCompleteTriggerData> {
public:
    using Live::Live;
    void Hook() override {
        // Replacing the token also silences projectiles launched under an earlier Hook, since
        // their weak pointers refer to the old one.
        _hook = std::make_shared<bool>();
        OnLaunched(*_data, [this](AProjectile& projectile, const ProjectileActionData& action) {
            // The projectile may complete long after this call, so the handler shares ownership of
            // the action's data.
            const auto launchedBy = action.shared_from_this();
            projectile.OnComplete.Add([this, launchedBy, &projectile, hook = std::weak_ptr(_hook)]() mutable {
                // This test must stay ahead of any use of this: the token dies with the trigger,
                // while the handler lives on in the projectile. The lambda is mutable because the
                // reset below changes its own copy of the weak pointer, which leaves other
                // projectiles connected.
                if (hook.expired()) return;
                hook.reset();  // disconnected, since a projectile that bounces completes once more
                OutputData(*_data, projectile, static_cast<const ProjectileActionData&>(*launchedBy));
                Set(_data->ProjectilePositionOutput, projectile.Position());
                InvokeOnTriggered();
            });
        });
    }
    void Unhook() override {
        TriggerBase::Unhook();
        // Ends the second stage: projectiles already in flight still complete, but their handlers
        // find the token expired and return.
        _hook = nullptr;
    }

private:
    std::shared_ptr<bool> _hook;  // exists as long as projectiles in flight can fire this trigger
};
LIVE_CLASS(ProjectileCompleteTrigger, ProjectileCompleteTriggerData, ProjectilePositionOutput)

}  // namespace ombrik
