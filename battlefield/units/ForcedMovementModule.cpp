/*
 * Moves a unit by one tween at a time and blocks its walking meanwhile. The two methods that take
 * a target correct it and hand their tween to the one that takes a finished tween, which replaces
 * the running movement; completion and Stop both go through End, which lifts the block. The ground
 * height is tracked apart from the unit's position, since a jump takes the unit off the ground.
 */
#include "battlefield/units/ForcedMovementModule.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

bool ForcedMovementModule::Accepts(const Options& options) const {
    return options.SourceIsSelf || (_movementController.CanKnockback && !_standsFirm);
}

void ForcedMovementModule::StandFirm(float duration) {
    constexpr float farEnd = 3;
    const Ref boss(&_movementController);
    const float start = boss->Owner()->Position().X;
    if (start < CameraManager2D::Instance()->GetRightBound() - farEnd) return;
    _standsFirm = true;
    const auto rest = [this, boss, start] {
        constexpr float thoroughness = 1.5f, leastSpeed = 0.3f;
        const float way = std::abs(boss->Owner()->Position().X - start);
        // Pushed back by 2 units at a speed of 1, he stands firm for 1.5 * 2 / 1 = 3 seconds. The
        // least speed keeps a boss who can't move from making this endless.
        Tween::DelayedCall(thoroughness * way / std::max(boss->MovementSpeed(), leastSpeed), [this] {
            _standsFirm = false;
        }).BindTo(boss);
    };
    Tween::DelayedCall(duration, rest).BindTo(boss);
}

Tween ForcedMovementModule::SetMovementTween(Vec3 target, float duration, Options options) {
    if (!Accepts(options)) return _tween;
    CorrectTargetPosition(target, options.ForceYPosition);
    options.LandsAt = target.Y;
    return SetMovementTween(Tween::Move(_movementController.Owner(), target, duration), options);
}

Tween ForcedMovementModule::SetMovementJumpTween(Vec3 target, float duration, float jumpPower,
                                                 Options options, int jumps) {
    if (!Accepts(options)) return _tween;
    CorrectTargetPosition(target, options.ForceYPosition);
    options.LandsAt = target.Y;
    return SetMovementTween(
        Tween::Move(_movementController.Owner(), target, duration).AsJump(jumpPower, jumps), options);
}

Tween ForcedMovementModule::SetMovementTween(const ombrik::Tween& tween, const Options& options) {
    if (!Accepts(options)) {
        // A tween made by the caller would move the unit anyway if it were left alive.
        tween.Kill();
        return _tween;
    }
    // Read before Stop, because it depends on the running tween. Stop also has to precede
    // AddMovementBlocker, since its End removes the blocker.
    _groundStart = GroundHeight();
    _groundEnd = options.LandsAt.value_or(_groundStart);
    if (_isForced)
        Stop();
    else
        _tweenYStart = _groundStart;
    _tween = tween;
    _isForced = true;
    _movementController.AddMovementBlocker(this);
    if (options.Ease) tween.SetEase(*options.Ease);
    tween.BindTo(Ref(&_movementController)).OnComplete([this] { End(); });
    const auto unit = _movementController.Owner()->GetComponent<TroopController>();
    if (!options.SourceIsSelf && unit && TroopHelper::IsBoss(*unit)) StandFirm(tween.Duration());
    return tween;
}

float ForcedMovementModule::GroundHeight() const {
    if (!_isForced) return _movementController.Owner()->Position().Y;
    const float duration = _tween.Duration();
    // Halfway from a ground of 0 to one of 2 it gives 1. A movement without duration is at its end
    // at once.
    return duration > 0 ? Lerp(_groundStart, _groundEnd, Clamp01(_tween.Elapsed() / duration)) : _groundEnd;
}

void ForcedMovementModule::CorrectTargetPosition(Vec3& target, bool forceYPosition) const {
    // In the air at 3 after starting from 1, a target at 3 becomes 1.
    if (!forceYPosition && _isForced) target.Y += _tweenYStart - _movementController.Owner()->Position().Y;
}

void ForcedMovementModule::End() {
    _isForced = false;
    _tween = {};
    _movementController.RemoveMovementBlocker(this);
}

void ForcedMovementModule::Stop() {
    if (!_isForced) return;
    _tween.Kill();
    End();
}

}  // namespace ombrik
