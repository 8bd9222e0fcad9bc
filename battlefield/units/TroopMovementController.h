#pragma once

#include <span>
#include <vector>

#include "battlefield/units/ForcedMovementModule.h"
#include "battlefield/units/ValueMultiplierHelper.h"
#include "platform/data/Enumeration.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ShadowProjector;
class TroopAnimationController;
class TroopController;

DESCRIBED_ENUM(TroopMovementType, Walk, Hop)

// Moves a unit: towards its target in combat, straight ahead without one, off the field when all is decided. Units of one
// side that overlap push each other apart.
class TroopMovementController : public Component {
    DESCRIBED_CLASS(TroopMovementController, Component)

public:
    TroopMovementController();
    ~TroopMovementController() override;

    bool CanKnockback = true;  // otherwise only its own skills can push it
    Vec2 YPositionClamp;       // the lowest and highest place; its side sets it
    ombrik::ValueMultiplierHelper ValueMultiplierHelper{EvaluationType::Multiplicative};  // of its speed

    float MovementSpeed() const;
    // The unit stands still while there is a blocker. Each source counts once.
    void AddMovementBlocker(const void* source);
    void RemoveMovementBlocker(const void* source);
    bool IsBlockedBy(std::span<const ombrik::ValueMultiplierHelper::Source> tags) const;
    ForcedMovementModule& ForcedMovement() { return _forcedMovement; }

    virtual void RunTowardsTarget(const TroopController& target, float multiplier);
    virtual void LockToBounds();
    // Where the unit will be after that time, for shots at it.
    Vec3 GetTargetLead(float seconds) const;
    // Moves it away from units that overlap with it: faster the more there are, and down if `up` is below 0.
    void Push(int up, Vec2 band);
    // Turns it to the right or to the left.
    void Face(bool right);

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;

private:
    void MoveShadow();
    bool Move();
    void RunOn();
    Vec3 ContactPoint(const TroopController& target) const;
    void TryHopToPosition(Vec3 position, float multiplier);

    Ref<TroopController> _troopController;
    std::vector<const void*> _movementBlocker;
    float _delayJump = 0;
    bool _isRunning = false;
    bool _canBePushedByAllies = true;
    TroopMovementType _movementType = TroopMovementType::Walk;
    Ref<ShadowProjector> _shadowProjector;  // only with a display
    Ref<TroopAnimationController> _characterAnimationController;

    float _jumpHeight = 0.5f;
    float _jumpDistancePerJump = 1;
    float _delayBeforeJumpForAnimation = 0.25f;
    float _delayPerJump = 0.25f;
    float _jumpDuration = 0.3333333f;
    Easing _jumpCurve = Ease::Linear;
    ForcedMovementModule _forcedMovement{*this};
    Tween _jumpTween;
    float _lastYPosition = 0;
};

}  // namespace ombrik
