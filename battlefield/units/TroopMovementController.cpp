/*
 * Moves a unit frame by frame, by walking or by hops that run as tweens, and keeps its facing,
 * running animation and shadow in step. Update counts down the hop delay and calls Move, which
 * goes for the target or straight on, depending on game state, blockers and camera bounds. Walking
 * writes the position directly, while hopping hands a goal to TryHopToPosition, which ignores
 * requests until the last hop is over. Blockers stop the start of new movement and, without a
 * display, let the component sleep until one is removed.
 */
#include "battlefield/units/TroopMovementController.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/ShadowProjector.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopStatsModule.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Sleep.h"

namespace ombrik {

DESCRIBE(TroopMovementController, CanKnockback, _movementType, _jumpHeight, _jumpDistancePerJump,
         _delayBeforeJumpForAnimation, _delayPerJump, _jumpDuration, _jumpCurve, _canBePushedByAllies,
         YPositionClamp)

namespace {

// Only gives the direction for hops without a target: MoveTowards cuts the way down to the length
// of one hop.
constexpr float FarAway = 999999;

float FrameTime() { return static_cast<float>(Clock::DeltaTime()); }

// Never overshoots: from 0 to 10 a distance of 4 gives 4, and a distance of 12 gives 10. The test
// for length 0 keeps the division from failing when the distance is negative.
Vec3 MoveTowards(Vec3 from, Vec3 to, float distance) {
    const Vec3 way = to - from;
    const float length = way.Length();
    return length <= distance || length == 0 ? to : from + way * (distance / length);
}

}  // namespace

TroopMovementController::TroopMovementController() = default;
TroopMovementController::~TroopMovementController() = default;

// The unit's controller is used without a check everywhere below, so it must sit on the same
// object. The animation controller may be missing.
void TroopMovementController::OnCreated() {
    _troopController = Owner()->GetComponent<TroopController>();
    _characterAnimationController = Owner()->GetComponent<TroopAnimationController>();
}

void TroopMovementController::OnFirstFrame() {
    _lastYPosition = Owner()->Position().Y;
    if (Display::IsOpen()) _shadowProjector = Owner()->GetComponentInChildren<ShadowProjector>(true);
    if (_troopController->IsAlly()) return;
    Face(false);
    if (const auto structure = Owner()->GetComponent<EnemyStructureController>())
        structure->DamageWhenNoAllies = false;
}

// Units per second: a speed of 1.5 under a multiplier of 0.5 gives 0.75. It needs the StatsModule,
// which is why Move tests for that first.
float TroopMovementController::MovementSpeed() const {
    return ValueMultiplierHelper.Multiplier() *
           static_cast<float>(_troopController->StatsModule->GetStatValue(StatNames::SPEED));
}

// The pointer only serves as a key and is never followed. As a source is listed once, a single
// removal frees it, however often it was added.
void TroopMovementController::AddMovementBlocker(const void* source) {
    if (std::ranges::find(_movementBlocker, source) == _movementBlocker.end())
        _movementBlocker.push_back(source);
}

void TroopMovementController::RemoveMovementBlocker(const void* source) {
    // Waking is needed because Update may have put the component to sleep without an end. If other
    // blockers remain, it simply goes back to sleep.
    if (std::erase(_movementBlocker, source) > 0) Wake(*this);
}

bool TroopMovementController::IsBlockedBy(std::span<const ombrik::ValueMultiplierHelper::Source> tags) const {
    return std::ranges::any_of(tags, [&](auto tag) { return ValueMultiplierHelper.HasTag(tag); });
}

void TroopMovementController::Face(bool right) {
    const Quaternion rotation = right ? Quaternion{} : Quaternion{0, 1, 0, 0};
    if (Owner()->LocalRotation() != rotation) Owner()->SetLocalRotation(rotation);
}

void TroopMovementController::Update() {
    // Runs before the blocker test in Move, so the hop delay also passes while the unit is held.
    if (_delayJump > 0) _delayJump -= FrameTime();
    const bool isRunning = Move();
    // Sleep has to wait for the hop delay, since a sleeping component would not count it down.
    if (Display::IsOpen())
        MoveShadow();
    else if (!_movementBlocker.empty() && _delayJump <= 0)
        SleepUntil(*this, std::numeric_limits<double>::infinity());  // RemoveMovementBlocker wakes it
    if (isRunning == _isRunning) return;
    _isRunning = isRunning;
    static constexpr AnimatorId running("Running");
    if (_characterAnimationController) _characterAnimationController->SetBool(running, isRunning);
}

bool TroopMovementController::Move() {
    // A speed of 0 or less stops hoppers too, although the length of a hop does not depend on
    // speed.
    if (!_movementBlocker.empty() || !_troopController->StatsModule || MovementSpeed() <= 0) return false;
    switch (GameStateManager::Instance()->CurrentGameState()) {
        case GameState::Combat:
            break;
        case GameState::FailGame:
        case GameState::WinGame:
            RunOn();
            return true;
        default:
            return false;
    }
    const auto target = _troopController->TargetEnemy.Get();
    // A unit outside the camera's bounds ignores its target and runs on until it is inside.
    if (target && CameraManager2D::Instance()->IsInBounds(Owner()->Position())) {
        RunTowardsTarget(*target, 1);
        const float way = target->Owner()->Position().X - Owner()->Position().X;
        // The small dead zone keeps a unit from flipping back and forth when it is almost level
        // with its target: 0.005 leaves it as it is, -0.3 turns it left.
        if (std::abs(way) > 0.01f) Face(way > 0);
        LockToBounds();
    } else {
        // Locking first is enough here, as RunOn does not change the height.
        LockToBounds();
        RunOn();
    }
    return true;
}

void TroopMovementController::RunOn() {
    const bool isAlly = _troopController->IsAlly();
    Face(isAlly);
    Vec3 position = Owner()->Position();
    const float direction = isAlly ? 1 : -1;
    if (_movementType == TroopMovementType::Walk) {
        position.X += direction * MovementSpeed() * FrameTime();
        Owner()->SetPosition(position);
    } else {
        const Vec3 goal{direction * FarAway, position.Y, position.Z};
        TryHopToPosition(MoveTowards(position, goal, _jumpDistancePerJump), 1);
    }
}

// The nearest place at which both widths just touch: with widths 0.5 and 1, a unit at x 5 and a
// target at 0, that is 1.5. A unit already closer gets its own place, so it never backs away.
Vec3 TroopMovementController::ContactPoint(const TroopController& target) const {
    const Vec3 own = Owner()->Position(), other = target.Owner()->Position();
    const Vec3 way = own - other;
    const float distance = _troopController->Data.Width + target.Data.Width;
    const float length = way.Length();
    return length <= distance ? own : other + way * (distance / length);
}

void TroopMovementController::RunTowardsTarget(const TroopController& target, float multiplier) {
    const Vec3 position = Owner()->Position();
    Vec3 contact = ContactPoint(target);
    if (_movementType == TroopMovementType::Walk) {
        const Vec3 next = MoveTowards(position, contact, MovementSpeed() * FrameTime() * multiplier);
        if (next != position) Owner()->SetPosition(next);
    } else {
        // Keeps a difference in depth from using up part of the hop's length.
        contact.Z = position.Z;
        TryHopToPosition(MoveTowards(position, contact, _jumpDistancePerJump), multiplier);
    }
}

void TroopMovementController::TryHopToPosition(Vec3 position, float multiplier) {
    // With the default values the delay of 0.25 s ends before the tween, which takes 0.25 s to
    // prepare and 0.33 s to fly, so the tween decides when the next hop may begin. The multiplier
    // shortens only the flight and must not be 0.
    if (_delayJump > 0 || _jumpTween.IsActive()) return;
    position.Z = 0;
    _jumpTween = Tween::Move(Owner(), position, _jumpDuration / multiplier)
                     .AsJump(_jumpHeight)
                     .SetEase(_jumpCurve)
                     .SetDelay(_delayBeforeJumpForAnimation);
    // Remembers the setting before the start handler clears it. It serves both completion and
    // kill, so a hop that is cut short also gives back pushing and the shadow.
    const auto land = [this, wasPushable = _canBePushedByAllies] {
        _canBePushedByAllies = wasPushable;
        if (_shadowProjector) _shadowProjector->FollowsHeight = true;
    };
    _jumpTween.BindTo(Ref(this)).OnComplete(land).OnKill(land).OnStart([this] {
        _canBePushedByAllies = false;
        static constexpr AnimatorId hop("Hop");
        if (_characterAnimationController) _characterAnimationController->SetTrigger(hop);
        if (_shadowProjector) _shadowProjector->FollowsHeight = false;
    });
    _delayJump = _delayPerJump;
}

void TroopMovementController::LockToBounds() {
    const Vec3 position = Owner()->Position();
    const Vec3 locked{position.X, Clamp(position.Y, YPositionClamp.X, YPositionClamp.Y), 0};
    if (locked != position) Owner()->SetPosition(locked);
}

void TroopMovementController::MoveShadow() {
    // The shadow stays on the ground while the unit hops.
    if (!_shadowProjector || !_shadowProjector->FollowsHeight) return;
    // Only the change since the last call is added: from 1.0 to 1.2 the shadow moves by 0.2. A
    // change during a hop is made up for in one step after landing.
    const float y = _forcedMovement.GroundHeight();
    _shadowProjector->AddY(y - _lastYPosition);
    _lastYPosition = y;
}

void TroopMovementController::Push(int up, Vec2 band) {
    if (!_canBePushedByAllies || !IsActiveAndEnabled()) return;
    const Vec3 position = Owner()->Position();
    // The size of `up` sets the speed: 3 at a frame time of 0.02 s moves it by 0.06, -1 by -0.02.
    // The caller's band limits the result, not YPositionClamp.
    const float pushed = position.Y + static_cast<float>(up) * FrameTime();
    Owner()->SetPosition({position.X, Clamp(pushed, band.X, band.Y), position.Z});
}

// Reckons with steady walking even for hoppers. At speed 2, half a second gives 1 unit, or less if
// the contact point comes first.
Vec3 TroopMovementController::GetTargetLead(float seconds) const {
    const Vec3 position = Owner()->Position();
    if (!_movementBlocker.empty()) return position;
    const float distance = MovementSpeed() * seconds;
    if (const auto target = _troopController->TargetEnemy.Get())
        return MoveTowards(position, ContactPoint(*target), distance);
    return position + Vec3{_troopController->IsAlly() ? distance : -distance, 0, 0};
}

}  // namespace ombrik
