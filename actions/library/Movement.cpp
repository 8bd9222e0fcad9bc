// Actions that move units by force, and turn them.

#include <algorithm>
#include <cmath>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Action.h"
#include "battlefield/effects/TetherLines.h"
#include "battlefield/projectiles/Trajectory.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "battlefield/units/TroopView.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Moves the targets along a path, either all to one place, or each by an offset.
class ForceMovementData : public AActionData {
    AUTHORED_CLASS(ForceMovementData, AActionData)
    TrajectoryField Trajectory;
    // When set, each movement registers a cleanup that stops it; otherwise the units finish their
    // path even if the skill that started it is gone.
    bool StopWhenSkillCancelled = false;
    TargetParameter Targets;
    // If unset, each target's own position is the base, so that Offset alone makes a relative
    // push.
    Vector3Parameter TargetPosition;
    OptionalVector3Parameter Offset;
    // Offsets are authored for allies. With this set, an offset of (2, 1, 0) becomes (-2, 1, 0)
    // for a unit that is not an ally.
    bool OffsetMirroredForEnemies = false;
    // Seconds, unless UseDurationAsSpeed is set; then it is read as units per second.
    LengthParameter Duration;
    bool UseDurationAsSpeed = false;
    FloatParameter DurationOutput;  // that of the longest movement
    TweenListParameter TweensOutput;
    Vector3Parameter StartPositionOutput;  // the mean of all targets
};
// Builds one tween for each target and hands it to the unit's forced movement, then publishes the
// tweens, so that StopForcedMovement can later end just these.
class ForceMovement : public AAction<ForceMovementData> {
    using Live::Live;

    // Adds the offset to the common place or to the unit's own position. The sum goes through
    // CorrectTargetPosition before it is returned, so the distance, the duration and the landing
    // height are all based on the corrected point.
    Vec3 Destination(TroopController& troop) const {
        Vec3 offset = Get(_data->Offset);
        if (_data->OffsetMirroredForEnemies && !troop.IsAlly()) offset.X = -offset.X;
        Vec3 place =
            (_data->TargetPosition ? Get(_data->TargetPosition) : troop.Owner()->Position()) + offset;
        troop.MovementController->ForcedMovement().CorrectTargetPosition(place, false);
        return place;
    }

    void Act() override {
        const auto tweens = std::make_shared<TweenList::element_type>();
        std::vector<Ref<TroopController>> moved;
        Vec3 start;
        float longest = 0;
        for (const auto& troop : TroopsAt(_data->Targets)) {
            // Units without a movement controller can't be forced. A unit that is listed twice is
            // taken once, otherwise its second tween would replace the first and its start would
            // count double in the mean.
            if (!troop->MovementController || std::ranges::find(moved, troop) != moved.end()) continue;
            const Vec3 from = troop->Owner()->Position(), to = Destination(*troop);
            float seconds = Get(_data->Duration);
            // Noted before the speed check below: a unit whose speed is zero gets no tween, but
            // still counts in the mean start position and is not tried again.
            moved.push_back(troop);
            start = start + from;
            if (_data->UseDurationAsSpeed) {
                if (seconds <= 0) continue;  // would never end
                // A distance of 6 at a speed of 3 takes 2 seconds, so units that are farther away
                // arrive later.
                seconds = (to - from).Length() / seconds;
            }
            longest = std::max(longest, seconds);
            // True if the unit moves itself, that is, if its own AI module is the source of this
            // action. The cast makes both sides pointers to the same base class, so that the
            // comparison is one of objects.
            const bool isSelf =
                _references.Source.Get() == static_cast<IActionSource*>(troop->AIModule.get());
            auto& movement = troop->MovementController->ForcedMovement();
            const Tween tween = TrajectoryExtensions::CreateTween(_data->Trajectory.CreateTrajectory(),
                                                                  troop->Owner(), from, to, seconds);
            movement.SetMovementTween(tween, {.SourceIsSelf = isSelf, .LandsAt = to.Y});
            tweens->push_back(tween);
            if (_data->StopWhenSkillCancelled) {
                // The cleanup remembers the tween as well as the unit. If another forced movement
                // has replaced this one in the meantime, the tweens differ and the newer movement
                // goes on.
                OnCleanup([troop, tween] {
                    if (!troop || !troop->IsAlive()) return;
                    auto& movement = troop->MovementController->ForcedMovement();
                    if (movement.IsBeingForced() && movement.Tween() == tween) movement.Stop();
                });
            }
        }
        // The outputs are written even if nobody was moved: the duration is then 0 and the list is
        // empty, not null.
        Set(_data->DurationOutput, longest);
        Set(_data->TweensOutput, tweens);
        // Starts at X 2 and X 4 give 3. Without units the sum is written as it is, which avoids a
        // division by zero.
        Set(_data->StartPositionOutput,
            moved.empty() ? start : start * (1.0f / static_cast<float>(moved.size())));
    }
};
ACTION_CLASS(ForceMovement, "Action - ForceMovement", ForceMovementData, Trajectory, StopWhenSkillCancelled,
             Targets, TargetPosition, Offset, OffsetMirroredForEnemies, Duration, UseDurationAsSpeed,
             DurationOutput, TweensOutput, StartPositionOutput)

class StopForcedMovementData : public AActionData {
    AUTHORED_CLASS(StopForcedMovementData, AActionData)
    TargetParameter Targets;
    TweenListParameter TweensToCancel;  // if it names a key, only these are cancelled
};
// Ends the current forced movement of the targets, either whatever it is or only if its tween is
// in a given list.
class StopForcedMovement : public AAction<StopForcedMovementData> {
    using Live::Live;
    void Act() override {
        // Null and empty differ here: no list stops every target that can be moved by force, while
        // an empty list matches no tween and stops nobody.
        const auto tweens = Get(_data->TweensToCancel);
        for (const auto& troop : TroopsAt(_data->Targets)) {
            if (!troop->MovementController) continue;
            auto& movement = troop->MovementController->ForcedMovement();
            // Compares with the tween that moves the unit now, so a unit that has since been given
            // another movement is left alone.
            if (!tweens || std::ranges::find(*tweens, movement.Tween()) != tweens->end()) movement.Stop();
        }
    }
};
ACTION_CLASS(StopForcedMovement, "Action - StopForcedMovement", StopForcedMovementData, Targets,
             TweensToCancel)

// The unit can't move until another action frees it, or the effect ends.
class SetMovementActionData : public AActionData {
    AUTHORED_CLASS(SetMovementActionData, AActionData)
    bool BlockMovement = false;
};
class SetMovementAction : public AAction<SetMovementActionData> {
    using Live::Live;
    void Act() override {
        const auto troop = _references.SourceView.As<TroopController>();
        const auto movement = troop ? troop->MovementController : nullptr;
        if (!movement) return;
        // The address of the source is the key of the blocker. It has to be the same when adding
        // and removing, which is also how a later action of the same source can lift the block.
        const void* source = _references.Source.Get();
        if (!_data->BlockMovement) return movement->RemoveMovementBlocker(source);
        movement->AddMovementBlocker(source);
        // The unit may be gone when the effect ends, so its controller is checked again. The
        // source is only passed on as a key and never read through.
        OnCleanup([movement, source] {
            if (movement) movement->RemoveMovementBlocker(source);
        });
    }
};
ACTION_CLASS(SetMovementAction, "Action - SetMovementAction", SetMovementActionData, BlockMovement)

class TeleportActionData : public AActionData {
    AUTHORED_CLASS(TeleportActionData, AActionData)
    TargetParameter TargetInput;
};
// Puts the performer at the target position at once, without a tween or a path between.
class TeleportAction : public AAction<TeleportActionData> {
    using Live::Live;
    void Act() override {
        _references.SourceView->Transform()->SetPosition(_data->TargetInput.GetTargetPosition(*_parameters));
        // Only units are reported to the character manager of their side; any other performer is
        // just moved.
        if (const auto troop = _references.SourceView.As<TroopController>())
            TroopHelper::GetCharacterManager(troop->IsAlly())->NoteTeleport();
    }
};
ACTION_CLASS(TeleportAction, "Action - TeleportAction", TeleportActionData, TargetInput)

class ForceDirectionData : public AActionData {
    AUTHORED_CLASS(ForceDirectionData, AActionData)
    TargetParameter Targets;
    TroopSide Side{};  // the targets look to this side
};
// Turns the views of the targets. No cleanup is registered, so the action doesn't turn them back
// when it ends.
class ForceDirection : public AAction<ForceDirectionData> {
    using Live::Live;
    void Act() override {
        // The side is authored data and the type has other values than these two. They would
        // silently count as ALLY below, so they are reported and nobody is turned.
        if (_data->Side != TroopSide::ALLY && _data->Side != TroopSide::ENEMY) {
            Log::Error(Format(
                "Tried to force a troop in a direction that doesn't make sense ({0}). Only ally/enemy is "
                "supported.",
                _data->Side));
            return;
        }
        for (const auto& troop : TroopsAt(_data->Targets))
            troop->View->ForceDirection(_data->Side == TroopSide::ENEMY);
    }
};
ACTION_CLASS(ForceDirection, "Action - ForceDirection", ForceDirectionData, Targets, Side)

class SetDirectionData : public AActionData {
    AUTHORED_CLASS(SetDirectionData, AActionData)
    TroopSide Side{};
    Vector3Parameter DirectionOutput;
};
// Turns a side into a unit vector along X, for other actions to use as a direction.
class SetDirectionAction : public AAction<SetDirectionData> {
    using Live::Live;
    void Act() override {
        // The side is meant from the source's point of view. An ally with ALLY gets -1, and an
        // enemy with ALLY gets 1, as each has its own side behind it; with ENEMY both results are
        // swapped.
        const bool isLeft = _references.Source->IsAlly() == (_data->Side == TroopSide::ALLY);
        Set(_data->DirectionOutput, {isLeft ? -1.0f : 1.0f, 0, 0});
    }
};
ACTION_CLASS(SetDirectionAction, "Action - SetDirectionAction", SetDirectionData, Side, DirectionOutput)

// Attaches a unit to an object, as far as the unit's own limits allow.
class DragTargetActionData : public AActionData {
    AUTHORED_CLASS(DragTargetActionData, AActionData)
    bool KeepInBound = false;
    // The unit that is dragged. Without it, or without an object to follow, the action completes
    // at once.
    TroopParameter TroopInput;
    GameObjectParameter ToFollow;
    // How far along X the unit may get from where it stood when the drag began, in either
    // direction.
    OptionalFloatParameter DragDistance;
};
// Keeps the horizontal gap between unit and object as it was at the start, step by step, until a
// limit is reached or one of the two is gone.
class DragTargetAction : public AAction<DragTargetActionData> {
    using Live::Live;
    Task<> Execute() override {
        const auto troop = Get(_data->TroopInput);
        const auto followed = Get(_data->ToFollow);
        if (!troop || !followed) return Task<>::Completed();
        // With the unit at 5 and the object at 3 the offset is 2; when the object gets to 1, the
        // unit is put at 3.
        const float start = troop->Owner()->Position().X, offset = start - followed->Position().X;
        // A step returns true to end the drag and false to go on. The distance is read once here,
        // so a later change of the parameter has no effect on a running drag.
        return Steps([this, troop, followed, start, offset, distance = Get(_data->DragDistance)](float) {
            if (!troop || !followed || !troop->IsAlive()) return true;
            // Only X is replaced, so the unit keeps its own height and depth while it is dragged.
            Vec3 place = troop->Owner()->Position();
            place.X = followed->Position().X + offset;
            const auto camera = CameraManager2D::Instance();
            // Checked before the unit is moved, so it stays at the last place that was allowed.
            // With a start of 5 and a distance of 2, a step that would lead to 7 already ends the
            // drag.
            if (std::abs(start - place.X) >= distance ||
                (_data->KeepInBound && !camera->IsInBounds(place, 0.5f)))
                return true;
            troop->Owner()->SetPosition(place);
            return false;
        });
    }
};
ACTION_CLASS(DragTargetAction, "Action - drag target", DragTargetActionData, KeepInBound, TroopInput,
             ToFollow, DragDistance)

// Throws an anchor at a unit, stuns it, and pulls the performer there, through everybody on the way.
class AnchorPullActionData : public AActionData {
    AUTHORED_CLASS(AnchorPullActionData, AActionData)
    Ref<Anchor> Prefab;
    // In the performer's local space; it is turned into a world position when the anchor is
    // created.
    Vec3 AnchorSpawnOffset;
    Curve SpeedCurve;  // by the seconds since the throw
    // Required. It runs before TargetInput is read and gets the same parameters, so it can write
    // the target there.
    std::shared_ptr<const ITargeting> Targeting;
    TroopParameter TargetInput;
    // A DashSpeed of zero or less leaves the performer where it is: the anchor still hits and
    // stuns.
    LengthParameter KnockbackRange, StunDuration, DashSpeed;
    OptionalFloatParameter Knockback;
    void OnRead() const { Require(Targeting, "targeting"); }
};
// Runs in a fixed order: find the target, let the anchor fly, stun, dash along the line, remove
// the anchor. The waits in between can outlast any of the objects, so these are checked again
// after each wait.
class AnchorPullAction : public AAction<AnchorPullActionData> {
    using Live::Live;
    // Upper limit of the flight. It usually ends on arrival, but a speed curve that stays at zero
    // would otherwise keep the action waiting forever.
    static constexpr float LongestFlight = 100;  // seconds

    // The point of a unit on the side that faces the enemy.
    static Vec3 AttachPoint(TroopController& troop) {
        // Allies face towards positive X and enemies towards negative X. With a Width of 0.5, a
        // unit at X 4 is hit at 4.5 if it is an ally and at 3.5 if not.
        const float halfWidth = troop.Data.Width;
        return troop.Owner()->Position() + Vec3{troop.IsAlly() ? halfWidth : -halfWidth, 0, 0};
    }

    Task<> Execute() override {
        const auto source = _references.Source.As<ITargetingSource>();
        if (!source) {
            Log::Error("The action can not be applied because its source is not a targeting source.");
            co_return;
        }
        // Has to come before TargetInput is read. If nobody is found, the action ends before
        // anything is created.
        if (!_data->Targeting->TryFindTarget(*source, *_parameters)) co_return;
        const auto target = Get(_data->TargetInput);
        if (!target) co_return;
        const Ref<SceneObject> puller = _references.SourceView->Transform();
        // Remembered now, as the place to fly and dash to if the target dies on the way.
        Vec3 goal = AttachPoint(*target);

        const auto anchor = Instantiate(_data->Prefab, puller->ToWorld(_data->AnchorSpawnOffset));
        const Ref<SceneObject> flying = anchor->Owner();
        // Covers every way out of this method, such as a cancellation during the flight or the
        // dash, so that no anchor is left on the field.
        OnCleanup([flying] { Destroy(flying); });
        const Vec3 way = goal - flying->Position();
        // The factor turns radians into degrees: a way of (1, 1) gives 45. The angle is set once
        // and is not corrected if the target moves during the flight.
        flying->SetRotation(Quaternion::FromEuler({0, 0, std::atan2(way.Y, way.X) * 57.29578f}));
        const Vec3 hand = anchor->Launch() - puller->Position();  // on the side to which the unit looks
        co_await Fly(flying, target, goal);
        // A cancelled wait comes back here as well, and must not lead to a stun or a dash.
        if (!anchor || !puller || Cancellation.IsCancelled()) co_return;

        anchor->Hit();
        // A living target may have moved, so the goal is taken anew. If it died, the performer
        // still dashes to the remembered place, where the anchor went too.
        if (target && target->IsAlive()) {
            target->StunThis(Get(_data->StunDuration));
            goal = AttachPoint(*target);
        }
        // Also guards the division below. A distance of 8 at a speed of 4 makes a dash of 2
        // seconds.
        if (const float speed = Get(_data->DashSpeed); speed > 0) {
            const Tween dash =
                Tween::Move(puller, goal, (goal - puller->Position()).Length() / speed).SetEase(Ease::Linear);
            // The list of pushed units lives in the callback and is kept from one update to the
            // next, which is why the lambda is mutable.
            dash.OnUpdate(
                [this, anchor, puller, hand, pushed = std::vector<Ref<TroopController>>()]() mutable {
                    // The line starts at the performer's hand, so it has to follow the performer
                    // and gets shorter during the dash.
                    if (anchor) anchor->SetStartPoint(puller->Position() + hand);
                    PushAside(puller->Position().X, pushed);
                });
            co_await Wait(dash);
        }
        // The anchor goes as soon as the dash is over, not only when the cleanups run.
        Destroy(flying);
    }

    // Homes in on the target. The tween itself does nothing but keep time: its update moves the
    // anchor and kills it on arrival, which ends the wait of the caller.
    Task<> Fly(Ref<SceneObject> anchor, Ref<TroopController> target, Vec3 fallback) {
        const auto start = Clock::Time();
        // Bound to the anchor because the update uses the anchor without checking it.
        const Tween flight = Tween::DelayedCall(LongestFlight, [] {}).BindTo(anchor);
        flight.OnUpdate([this, anchor, target, fallback, start, flight] {
            // Asked anew in each update, so the anchor follows a moving target and turns to the
            // fallback once the target is dead or gone.
            const Vec3 goal = target && target->IsAlive() ? AttachPoint(*target) : fallback;
            const Vec3 way = goal - anchor->Position();
            // The curve gives the speed and the frame time the share of it: 10 units per second in
            // a frame of 0.02 seconds is a step of 0.2.
            const float step = _data->SpeedCurve.Evaluate(static_cast<float>(Clock::Time() - start)) *
                               static_cast<float>(Clock::DeltaTime());
            // Goes straight to the goal if it is within one step. This prevents flying past it,
            // and dividing by a length of zero when the anchor is already there.
            anchor->SetPosition(way.Length() <= step ? goal
                                                     : anchor->Position() + way * (step / way.Length()));
            if ((goal - anchor->Position()).Length() <= 0.05f) flight.Kill();
        });
        return Wait(flight);
    }

    // Pushes each unit only once.
    void PushAside(float x, std::vector<Ref<TroopController>>& pushed) const {
        const float range = Get(_data->KnockbackRange);
        // Works on a copy of the list, so that a knockback that changes the list of units can't
        // disturb the loop.
        for (const auto& troop : std::vector(TroopHelper::GetEnemyTroops(_references.Source->IsAlly()))) {
            if (!troop || !troop->IsTargetable() || !troop->IsAlive() ||
                !TroopHelper::CanBeHit(*troop, x - range, x + range) ||
                std::ranges::find(pushed, troop) != pushed.end())
                continue;
            // Units stay in range for several updates of the dash, so without this note they would
            // be knocked back again in each of them.
            pushed.push_back(troop);
            TroopCombatController::ApplyKnockback(troop, {.Distance = Get(_data->Knockback)});
        }
    }
};
ACTION_CLASS(AnchorPullAction, "Action - throw and pull action", AnchorPullActionData, Prefab,
             AnchorSpawnOffset, SpeedCurve, Targeting, TargetInput, KnockbackRange, Knockback, StunDuration,
             DashSpeed)

// Grabs a unit and throws it off the field, from where it never returns.
class YeetActionData : public AActionData {
    AUTHORED_CLASS(YeetActionData, AActionData)
    std::string YeetObjectId;  // name of the object in the performer's view that holds the unit
    // Seconds from the grab to the throw; the unit hangs on the performer's hand meanwhile.
    float WindUpDuration = 0;
    // Seconds for which the action goes on after the throw. It doesn't influence the flight.
    float RecoveryDuration = 0;
    TroopParameter TargetInput;
    OptionalFloatParameter ForceInput;
    // Authored for an ally: X is mirrored if the performer is an enemy. ForceInput is multiplied
    // with it, so together they give the distance of the flight.
    OptionalVector3Parameter DirectionInput;
    LengthParameter YeetDuration;
};
// Takes the unit out of the fight, hangs it on a carrier object in the performer's hand and then
// sends the carrier away. From the grab on, the carrier's life decides about the throw, not that
// of the action.
class YeetAction : public AAction<YeetActionData> {
    using Live::Live;

    // Ends everything about the unit but its looks.
    static void Seize(TroopController& troop) {
        troop.PayKillCoins();
        troop.HealthController->Damageable = false;
        troop.SetTargetable(false);
        troop.CancelSkill();
        // A movement that still runs would go on setting the unit's position and pull it away from
        // the carrier.
        if (troop.MovementController) troop.MovementController->ForcedMovement().Stop();
        for (const auto& part : troop.Owner()->GetComponentsInChildren<Component>(true)) {
            if (!part.As<SpriteRenderer>() && !part.As<Animator>() && !part.As<TroopAnimationController>())
                part->SetEnabled(false);
        }
    }
    // Parents the object first and then lets it glide to the carrier's origin in 0.2 seconds, so
    // that the unit doesn't jump into the hand.
    static void MoveInto(const Ref<SceneObject>& carrier, const Ref<SceneObject>& object) {
        object->SetParent(carrier, true);
        Tween::LocalMove(object, {}, 0.2f).SetDelay(0.05f);
    }

    Task<> Execute() override {
        const auto target = Get(_data->TargetInput);
        const auto thrower = _references.SourceView.As<TroopController>();
        // Without a performer that is a unit there is no hand either, so the check below covers
        // both cases.
        const auto hand = thrower ? thrower->View->TryGetObject(_data->YeetObjectId) : nullptr;
        if (!target || !hand) {
            Log::Error(Format("Nobody is thrown: there is no {0}.", target ? _data->YeetObjectId : "target"));
            co_return;
        }
        // Only after the checks, because it can't be undone: a failed lookup must not leave a
        // disabled unit on the field.
        Seize(*target);
        // A copy of the hand, placed under the hand, serves as carrier. It follows the hand's
        // animation until the throw and can then be detached and destroyed without touching the
        // hand itself.
        const auto carrier = Instantiate(hand, hand);
        const auto picture = target->References ? target->References->DisplaySprite : nullptr;
        if (picture) {
            for (const auto& animator : target->Owner()->GetComponentsInChildren<Animator>(true)) {
                animator->Rebind();  // otherwise it would stay white if it was just hit
                animator->SetEnabled(false);
            }
            MoveInto(carrier, picture->Owner());
            // Other units look at the target's place, which must not depend on the animated hand. So only its
            // picture goes there.
            const Vec3 place = thrower->Owner()->Position();
            target->Owner()->SetParent(thrower->Owner());
            target->Owner()->SetPosition({place.X, place.Y - 500, place.Z});
        } else {
            MoveInto(carrier, target->Owner());
        }

        // Throws the unit even if the performer was interrupted.
        Vec3 way = Get(_data->DirectionInput) * Get(_data->ForceInput);
        // A direction of (1, 1, 0) with a force of 10 leads an ally's victim by (10, 10, 0) and an
        // enemy's by (-10, 10, 0).
        if (!_references.Source->IsAlly()) way.X = -way.X;
        // Everything is captured by value and the duration is read now, as the action may be gone
        // when this runs. It is bound to the carrier, without which there is nothing to throw.
        Tween::DelayedCall(_data->WindUpDuration, [=, seconds = Get(_data->YeetDuration)] {
            // Leaves the hand, so that the performer's further animation no longer moves the
            // carrier.
            carrier->SetParent(nullptr, true);
            // Brings the unit's own object under the carrier too, so that destroying the carrier
            // at the end of the flight removes the unit with it.
            if (target) target->Owner()->SetParent(carrier, true);
            Tween::Move(carrier, carrier->Position() + way, seconds)
                .SetEase(Ease::OutSine)
                .OnComplete([carrier] { Destroy(carrier); });
        }).BindTo(carrier);
        // Doesn't wait for the flight: with 0.3 and 0.5 seconds the performer is free after 0.8,
        // even if the unit is still in the air.
        co_await Wait(_data->WindUpDuration + _data->RecoveryDuration);
    }
};
ACTION_CLASS(YeetAction, "Action - Yaaaa Yeeet", YeetActionData, YeetObjectId, WindUpDuration,
             RecoveryDuration, TargetInput, ForceInput, DirectionInput, YeetDuration)

}  // namespace ombrik
