#pragma once

#include <vector>

#include "board/gear/GearController.h"
#include "board/grid/GearRotationModule.h"
#include "framework/notifications/NotificationEvent.h"

namespace ombrik {

class AudioSourceVariable;
class ParticleSystem;

// A gear that turns by itself. Each time its arm passes one of its sides it pushes the chain of gears there by one step,
// which slows it down for a moment.
class GearSpinnerController : public GearController {
    DESCRIBED_CLASS(GearSpinnerController, GearController)

public:
    static constexpr int Order = -20;  // before those that it turns

    float RotationSpeedPerSecond() const { return _rotationSpeedPerSecond; }
    float AccelerationPerSecond() const { return _accelerationRatePerSecond; }

    static float SpeedBlessing();  // by how much the player's blessing makes the whole board faster

    // Runs faster for so many seconds.
    void TriggerFullPower(float duration, float multiplier);
    float GetSpeedBurstMultiplier() const;

    float ArmAngle(Cell side) const;  // at which it pushes the gear there

    // How many seconds a full turn takes in the long run, with all gears that it pushes; 0 when it doesn't turn.
    float GetEffectivePeriodSeconds() const;
    float GetEffectivePeriodSeconds(int touchingGears) const;
    float GetResidualSlowdown(float initialSlowdown, float arcDegrees) const;
    float GetArcTraversalTime(float initialSlowdown, float arcDegrees) const;
    static float SolveTraversalTime(float initialSpeed, float acceleration, float distance);

    std::string Peculiarity() const override;
    void Update() override;

protected:
    std::unique_ptr<GearRotationModule> CreateRotationModule() override;
    void PostInitialize() override;
    void StateChanged(GameState state) override;

private:
    static constexpr float UsualSpeed = 90;

    friend class SpinnerRotationModule;
    struct Arc {  // what a slowdown does on the way
        float FirstSeconds = 0;
        float FirstDegrees = 0;  // at the lowest speed
        float RestSlowdown = 0;  // from here on it speeds up
        float RestSeconds = 0;
        float RestDegrees = 0;
    };
    Arc ArcAfter(float slowdown) const;
    void BlessingsChanged(NotificationEventData);

    float _accelerationRatePerSecond = 90;
    float _slowdownPerHit = 30;
    float _maxSlowdownEffectPercentOfMaxSpeed = 0.8f;
    // The arm's angle at each side.
    float _upRotationValue = 0;
    float _rightRotationValue = 90;
    float _downRotationValue = 180;
    float _leftRotationValue = 270;
    float _rotationSpeedPerSecond = UsualSpeed;
    // In a long combat it gets slower, or faster.
    float _rotationSpeedPerSecondMin = 90;
    float _timeUntilFullSlowdownReached = 30;
    float _timeUntilFullSlowdownReachedDelay = 10;

    std::vector<Ref<ParticleSystem>> _allFullPowerSystems;
    Ref<AudioSourceVariable> _electroSource;
    Ref<AudioSourceVariable> _powerUpSource;
    bool _fullPowerActive = false;
    float _fullPowerTimer = 0;
    float _fullPowerMultiplier = 2;
};

class GearDefaultSpinnerController : public GearSpinnerController {
    DESCRIBED_CLASS(GearDefaultSpinnerController, GearSpinnerController)

public:
    ombrik::GearType GearType() const override { return GearType::Producer; }
    bool CanBeFrozen() const override { return false; }
};

// Turns a spinner by itself. Each of its arms that passes a neighbour gives it a push, which slows the spinner down.
class SpinnerRotationModule : public GearRotationModule {
public:
    explicit SpinnerRotationModule(GearSpinnerController& spinner);

    bool RotateWithNeighbors() const override { return false; }
    bool JumpToTargetRotationOnPlacement() const override { return false; }
    void RestartRamp();

protected:
    void UpdateRotation() override;

private:
    void PushNeighbors(float from, float to);

    GearSpinnerController& _spinner;
    float _currentRotationSpeed;
    float _rotationSpeedSlowdownTimer = 0;
    float _netRotationSlowdown = 0;
    float _fullPowerLerpValue = 0;
};

}  // namespace ombrik
