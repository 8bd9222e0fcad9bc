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
        bool ForceYPosition = false;  // otherwise one that begins in the air still ends on the unit's ground
        bool SourceIsSelf = false;    // others are refused by those who can't be knocked back
        std::optional<float> LandsAt = {};  // the height there, of a movement that the caller has made
    };
    // Each takes the place of the one before, whose completion runs, and returns the movement that runs now.
    ombrik::Tween SetMovementTween(Vec3 target, float duration, Options options);
    ombrik::Tween SetMovementJumpTween(Vec3 target, float duration, float jumpPower, Options options,
                                       int jumps = 1);
    // A movement that the caller has made. One that is refused is killed.
    ombrik::Tween SetMovementTween(const ombrik::Tween& tween, const Options& options);
    void CorrectTargetPosition(Vec3& target, bool forceYPosition) const;
    void Stop();

    bool IsBeingForced() const { return _isForced; }
    // The height of the ground below the unit, which may be in the air.
    float GroundHeight() const;
    const ombrik::Tween& Tween() const { return _tween; }

private:
    bool Accepts(const Options& options) const;
    void End();

    TroopMovementController& _movementController;
    float _tweenYStart = 0;                  // where this chain of movements began
    float _groundStart = 0, _groundEnd = 0;  // of the movement that runs
    ombrik::Tween _tween;
    bool _isForced = false;
};

}  // namespace ombrik
