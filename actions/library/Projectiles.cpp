/*
 * Fires projectiles and runs authored actions when they start, hit and complete; other actions
 * here copy a shot, let it bounce, or read its counters. A shot finds its target, determines one
 * spawn position, and launches its projectiles one after the other, each with its own copy of the
 * parameters. The callbacks on a projectile write to that copy and run fresh copies of the action
 * lists, so shots in flight at the same time don't mix. Copying and bouncing both depend on the
 * flag in the data of the original projectile action.
 */
#include "actions/library/Projectiles.h"

#include "actions/library/Attack.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopKinds.h"
#include "common/components/AudioSourceVariable.h"
#include "common/config/BoardVariants.h"
#include "framework/RemoteConfigService.h"
#include "framework/sequences/SequenceService.h"
#include "platform/core/Log.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class ProjectileAction : public AAction<ProjectileActionData> {
public:
    using Live::Live;

    // The overrides belong to this instance alone, and have to be set after its creation and
    // before it is executed.
    void OverrideSelfContext(const OptionalProjectileContextParameter& context) { _selfContext = context; }
    void OverrideSpawnPosition(Vec3 position) { _overrideSpawnPosition = position; }
    void OverrideTargeting(std::shared_ptr<const ITargeting> targeting) {
        _overrideTargeting = std::move(targeting);
    }

private:
    using Parameters = std::shared_ptr<ParametersContainer>;

    // Shared by all copies of this action; each projectile runs its own copies of them.
    const ActionList _onHitActions = CreateActions(_data->ActionsOnHit);
    const ActionList _onStartActions = CreateActions(_data->ActionsOnStart);
    const ActionList _onCompleteActions = CreateActions(_data->ActionsOnComplete);
    // Starts with the authored context and can be replaced; CreateContext reads whichever is set
    // when a projectile is fired.
    OptionalProjectileContextParameter _selfContext = _data->SelfContext;
    std::optional<Vec3> _overrideSpawnPosition;
    std::shared_ptr<const ITargeting> _overrideTargeting;

    // A copy goes back to the authored settings, so an override made for one shot isn't inherited
    // by the next.
    void OnCopied() override {
        _selfContext = _data->SelfContext;
        _overrideSpawnPosition.reset();
        _overrideTargeting.reset();
    }

    Task<> Execute() override {
        // Holds the action until the method returns, even if something it sets off drops the last
        // other reference.
        const auto self = shared_from_this();
        if (!_references.Source) return Task<>::Completed();  // fired by a projectile that outlived its unit
        const auto source = _references.Source.As<ITargetingSource>();
        if (!source) {
            Log::Error("Can not apply projectile action if the action source is not a targeting source!");
            return Task<>::Completed();
        }
        // An override replaces the authored targeting, it doesn't add to it. With neither, the
        // shot goes on with what the parameters already hold; with one that finds nobody, nothing
        // is fired.
        const auto& targeting = _overrideTargeting ? _overrideTargeting : _data->Targeting;
        if (targeting && !targeting->TryFindTarget(*source, *_parameters)) return Task<>::Completed();
        if (_references.IsSourceViewNull()) return Task<>::Completed();
        const Vec3 position = _overrideSpawnPosition
                                  ? *_overrideSpawnPosition
                                  : _data->Spawning->Create({_references, _parameters})->GetPosition();
        // Written before firing, so that the copies of the parameters made for the projectiles
        // contain it.
        Set(_data->ProjectileSpawnPositionOutput, position);
        const bool turns = _data->RotateProjectileIfEnemy && !_references.Source->IsAlly();
        const Quaternion rotation = turns ? Quaternion::FromEuler({0, 180, 0}) : Quaternion();
        const int amount = Get(_data->ProjectileFiredAmount);
        // The first projectile leaves within this call, so a single shot completes at once. An
        // amount of zero or less fires nothing.
        if (amount > 0) Fire(TemplateFor(0), position, rotation);
        return amount > 1 ? FireOthers(amount, position, rotation) : Task<>::Completed();
    }

    // Continues after a cancellation, as long as the performer exists.
    Task<> FireOthers(int amount, Vec3 position, Quaternion rotation) {
        // The coroutine outlives the call that started it, so it holds its own action.
        const auto self = shared_from_this();
        for (int i = 1; i < amount; ++i) {
            // Three projectiles with a delay of 0.1 leave after 0, 0.1 and 0.2 seconds, all from
            // the position determined for the first.
            co_await Tween::DelayedCall(Get(_data->ProjectileDelay), [] {}).Done();
            // Checked after each wait, because firing needs both the view and the source.
            if (_references.IsSourceViewNull() || !_references.Source) co_return;
            Fire(TemplateFor(i), position, rotation);
        }
    }

    // Goes through the templates in a circle: with two of them, indices 0 to 3 give 0, 1, 0, 1.
    // Enemies use their own templates if there are some, and the common ones if not.
    const Ref<SceneObject>& TemplateFor(int index) const {
        const bool isEnemy = !_references.Source->IsAlly() && !_data->NmyPrefabs.empty();
        const auto& templates = isEnemy ? _data->NmyPrefabs : _data->Prefabs;
        if (templates.empty()) throw InvalidOperationError("There is no projectile to fire.");
        return templates[static_cast<std::size_t>(index) % templates.size()];
    }

    // Fuses the context handed down by an earlier projectile with the one of this action; a
    // missing one counts as a default context. Units also scale it by the size multiplier of their
    // tier.
    std::shared_ptr<ProjectileContext> CreateContext() const {
        const auto origin = Get(_data->OriginContext), own = Get(_selfContext);
        auto context = (origin ? *origin : ProjectileContext()).Fuse(own ? *own : ProjectileContext());
        if (const auto troop = _references.SourceView.As<TroopController>())
            context->Scale *=
                GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->GetSizeMultiplier(troop->Tier);
        return context;
    }

    void Fire(const Ref<SceneObject>& of, Vec3 position, Quaternion rotation) {
        // A copy for each projectile: its target and positions are written later, while others may
        // still be in flight.
        const auto parameters = std::make_shared<ParametersContainer>(*_parameters);
        const auto projectile = _data->ProjectileLauncher->SpawnAndLaunch(
            {.Template = of, .Context = CreateContext(), .Position = position, .Rotation = rotation},
            {_references, parameters});
        // Writes to the action's parameters and to the projectile's copy, because the copy was
        // made before these values were known. The type is deduced from the key alone, so the
        // value can be converted to it.
        const auto output = [&]<class T>(const AGenericParameter<T>& key, std::type_identity_t<T> value) {
            Set(key, value);
            parameters->SetParameter(key, value);
        };
        output(_data->ProjectileOutput, projectile->GameObject());
        // Reads the counter and writes it back one higher, so the start actions of the third
        // projectile see 3 if it began at 0.
        output(_data->ProjectileSpawnedCounter, Get(_data->ProjectileSpawnedCounter) + 1);

        // A projectile can already be over when the launch returns. It then gets no listeners, but
        // its start actions still run.
        if (!projectile->IsDisposed()) Listen(*projectile, parameters);
        _references.Source->NotifyProjectileLaunched(*projectile, *_data);
        RunCopies(_onStartActions, parameters, "ProjectileStart");
        PlayAudio();
    }

    // Books the damage, so that other units don't shoot at a target that this shot will kill.
    std::shared_ptr<DamageBooking> BookHit(const ParametersContainer& parameters) const {
        // Only this kind of launcher names a target in advance. For others there is nothing to
        // book, and the result is null.
        const auto* launcher =
            dynamic_cast<const TargetedProjectileLauncher*>(_data->ProjectileLauncher.get());
        const auto target = launcher ? parameters.GetParameter(launcher->Target) : nullptr;
        if (!target) return nullptr;
        for (const auto& action : _onHitActions) {
            // The first attack among the hit actions decides the booked damage; later ones are not
            // added.
            if (const auto* attack = dynamic_cast<const IForeseenAttack*>(action.get()))
                return GetTargetingService()->Book(target, attack->GetForecastBaseDamage(*target));
        }
        return nullptr;
    }

    // Connects the projectile to its hit and completion actions.
    void Listen(AProjectile& projectile, const Parameters& parameters) {
        // The callbacks own the action, so they still work when the unit that fired has dropped
        // it.
        const auto self = std::static_pointer_cast<ProjectileAction>(shared_from_this());
        const auto booking = BookHit(*parameters);  // released with the projectile, if not before
        projectile.OnHit.Add([self, parameters, &projectile, booking](Ref<TroopController> troop) {
            // Released before the hit actions run, so the same damage isn't counted both as booked
            // and as dealt.
            if (booking) booking->Release();
            self->OnHit(projectile, troop, parameters);
        });
        projectile.OnComplete.Add([self, parameters, &projectile] {
            // The end position is only known now, and must be set before the actions that may read
            // it.
            parameters->SetParameter(self->_data->ProjectileEndPositionOutput, projectile.Position());
            RunCopies(self->_onCompleteActions, parameters, "ProjectileComplete");
        });
    }

    void OnHit(const AProjectile& projectile, const Ref<TroopController>& troop,
               const Parameters& parameters) {
        // Without hit actions there is nobody to read the outputs, so they are not written either.
        if (_onHitActions.empty()) return;
        parameters->SetParameter(_data->TargetHitOutput, troop);
        parameters->SetParameter(_data->ProjectileHitPositionOutput, projectile.Position());
        RunCopies(_onHitActions, parameters, "ProjectileHit");
    }

    // The lists are templates shared by all shots. Each run gets copies bound to the projectile's
    // parameters, because the same list can run for several projectiles at once.
    static void RunCopies(const ActionList& actions, const Parameters& parameters, const char* name) {
        if (!actions.empty())
            Run(std::make_shared<ActionSequenceRunner>(ActionExtensions::Copy(actions, parameters), name));
    }

    void PlayAudio() const {
        // Without a window there is nobody to hear it.
        if (!Display::IsOpen()) return;
        const auto provider = _references.SourceView.As<IAttackAudioProvider>();
        if (const auto sound = provider ? provider->BasicHitAttackSource() : nullptr) sound->Play();
    }
};
void ProjectileActionData::OnRead() const { Require(ProjectileLauncher, "projectileLauncher"); }
ACTION_CLASS(ProjectileAction, "Action - ProjectileAction", ProjectileActionData, ProjectileLauncher,
             RotateProjectileIfEnemy, CanBeClonedOrBounced, Prefabs, NmyPrefabs, ActionsOnHit, ActionsOnStart,
             ActionsOnComplete, Targeting, ProjectileFiredAmount, ProjectileDelay, OriginContext, SelfContext,
             Spawning, ProjectileOutput, ProjectileSpawnedCounter, ProjectileHitPositionOutput,
             ProjectileSpawnPositionOutput, ProjectileEndPositionOutput, TargetHitOutput)

namespace {

// The data of an action, if its projectiles can be copied and bounce.
std::shared_ptr<const ProjectileActionData> AsClonable(const std::shared_ptr<const IActionData>& data) {
    // Gives null for missing data, for data of another kind of action, and for projectiles that
    // don't allow it, so callers need a single check.
    const auto projectiles = std::dynamic_pointer_cast<const ProjectileActionData>(data);
    return projectiles && projectiles->CanBeClonedOrBounced ? projectiles : nullptr;
}

}  // namespace

// Fires a copy of a projectile.
class CopyProjectileActionData : public AActionData {
    AUTHORED_CLASS(CopyProjectileActionData, AActionData)
    ActionDataParameter ActionInput;
    OptionalProjectileContextParameter SelfContext;
    bool ShouldOverrideSpawnPosition = false;
    // Only required, and only used, if ShouldOverrideSpawnPosition is set.
    std::shared_ptr<const IPositionTrackerData> SpawnPosition;
    std::shared_ptr<const ITargeting> Targeting;
    void OnRead() const {
        if (ShouldOverrideSpawnPosition) Require(SpawnPosition, "spawnPosition");
    }
};
// Creates a new action from the data of the original one, adjusts it and runs it as a child.
class CopyProjectileAction : public ACompositeAction<CopyProjectileActionData> {
    using Live::Live;
    Task<> Execute() override {
        const auto data = AsClonable(Get(_data->ActionInput));
        if (!data) return Task<>::Completed();
        const LiveContext context{_references, _parameters};
        // The cast holds because AsClonable only lets through ProjectileActionData, which creates
        // this class.
        const auto action = std::static_pointer_cast<ProjectileAction>(data->Create(context));
        // Always replaces the authored context, even with an unset one, whereas position and
        // targeting are only replaced on demand.
        action->OverrideSelfContext(_data->SelfContext);
        if (_data->ShouldOverrideSpawnPosition)
            action->OverrideSpawnPosition(_data->SpawnPosition->Create(context)->GetPosition());
        if (_data->Targeting) action->OverrideTargeting(_data->Targeting);
        return ExecuteActionAsync(action);
    }
};
ACTION_CLASS(CopyProjectileAction, "Action - CopyProjectileAction", CopyProjectileActionData, ActionInput,
             SelfContext, ShouldOverrideSpawnPosition, SpawnPosition, Targeting)

// Sends a projectile that has just hit on to another unit of the same side.
class BounceProjectileData : public AActionData {
    AUTHORED_CLASS(BounceProjectileData, AActionData)
    ombrik::BounceData BounceData;
    ProjectileParameter Projectile;
    // Not fired here. It only tells whether the projectile may bounce.
    ActionDataParameter ProjectileActionData;
    void OnRead() const { Require(BounceData.Trajectory, "bounceData.trajectory"); }
};
class BounceProjectile : public AAction<BounceProjectileData> {
    using Live::Live;
    void Act() override {
        // A source that is gone is no error: the projectile may have outlived its unit and still
        // bounces.
        if (_references.Source && !_references.Source.As<ITargetingSource>())
            return Log::Error(
                "Can not apply bounce projectile action if the action source is not a targeting source!");
        // Null for a projectile that has no target as well as for a missing one; neither can be
        // sent on.
        const auto projectile = std::dynamic_pointer_cast<TargetedProjectile>(Get(_data->Projectile));
        if (!projectile || !AsClonable(Get(_data->ProjectileActionData))) return;
        // Any living unit. Without one the projectile ends here.
        const auto& side = TroopHelper::GetAllyTroops(projectile->TargetsAlly);
        // Draws at random and removes a dead unit from the list before drawing again, so each
        // living unit has the same chance. With a dead A and a living B, drawing A leaves only B.
        // Each failed draw shortens the list, so the loop ends even if all are dead.
        TroopHelper::Troops others;  // only filled if the first random unit is dead
        for (const auto* targets = &side; !targets->empty(); targets = &others) {
            const int drawn = Random::Shared().Below(static_cast<int>(targets->size()));
            const auto target = (*targets)[static_cast<std::size_t>(drawn)];
            if (target && target->IsAlive()) return projectile->Bounce(_data->BounceData, *target);
            // The real list of the side must not be changed, so it is copied once, on the first
            // failure. The index fits the copy as the order is the same.
            if (targets == &side) others = side;
            others.erase(others.begin() + drawn);
        }
    }
};
ACTION_CLASS(BounceProjectile, "Action - BounceProjectile", BounceProjectileData, BounceData, Projectile,
             ProjectileActionData)

// Writes the numbers of copies and bounces to the blackboard, for conditions that limit them.
class SplitProjectileContextData : public AActionData {
    AUTHORED_CLASS(SplitProjectileContextData, AActionData)
    ProjectileContextParameter Context;
    IntParameter BouncesOutput, CloneBufferOutput;
};
// Takes two numbers out of the context, as conditions work on single values.
class SplitProjectileContext : public AAction<SplitProjectileContextData> {
    using Live::Live;
    void Act() override {
        const auto context = Get(_data->Context);
        // Without a context the outputs keep their former values; they are not set to zero.
        if (!context) return;
        Set(_data->BouncesOutput, context->BounceBuffer);
        Set(_data->CloneBufferOutput, context->CloneBuffer);
    }
};
ACTION_CLASS(SplitProjectileContext, "Action - SplitProjectileContext", SplitProjectileContextData, Context,
             BouncesOutput, CloneBufferOutput)

}  // namespace ombrik
