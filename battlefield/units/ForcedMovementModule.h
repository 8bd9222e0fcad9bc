#pragma once

#include <optional>

#include "platform/motion/Tween.h"

namespace ombrik {

class TroopMovementController;

// Moves a unit against its will: a knockback, a pull, the leap of a skill. Meanwhile it doesn't walk.
class ForcedMovementModule {
public:
    explicit ForcedMovementModule(TroopMovementController& movementController)
        : _movementController(movementController) {}

    struct Options {
        std::optional<Easing> Ease = {};
        bool ForceYPosition = false;  // otherwise a movement that begins in the air still ends on the ground
        bool SourceIsSelf = false;    // otherwise units that can't be knocked back refuse it
        std::optional<float> LandsAt = {};  // the height at which a movement made by the caller ends
    };
    // Complete the running movement and start this one. If the unit refuses it, they return the old one.
    ombrik::Tween SetMovementTween(Vec3 target, float duration, Options options);
    ombrik::Tween SetMovementJumpTween(Vec3 target, float duration, float jumpPower, Options options,
                                       int jumps = 1);
    // For a movement that the caller has made. It is killed if refused.
    ombrik::Tween SetMovementTween(const ombrik::Tween& tween, const Options& options);
    void CorrectTargetPosition(Vec3& target, bool forceYPosition) const;
    void Stop();

    bool IsBeingForced() const { return _isForced; }
    // The height of the ground below the unit, which may be in the air.
    float GroundHeight() const;
    const ombrik::Tween& Tween() const { return _tween; }

private:
    bool Accepts(const Options& options) const;
    // Constant pushes would keep a boss at the far end for good. So whoever has thrown him back there has to wait until he
    // has made up for it, and a little more.
    void StandFirm(float duration);
    void End();

    TroopMovementController& _movementController;
    float _tweenYStart = 0;                  // where the present series of movements began
    float _groundStart = 0, _groundEnd = 0;  // of the movement that is running
    ombrik::Tween _tween;
    bool _isForced = false;
    bool _standsFirm = false;
};

}  // namespace ombrik
