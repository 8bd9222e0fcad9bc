#pragma once

#include "board/gear/AGearModule.h"
#include "board/gear/MotionBlockDirection.h"
#include "board/grid/Cell.h"
#include "platform/core/Announcement.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class GearPeg;
class IGearHolder;

// Turns a gear's picture, in steps that its neighbours push on. Angles are in degrees and grow counter-clockwise.
class GearRotationModule : public AGearModule, public IModuleLateUpdate, public IModuleStateChanged {
public:
    explicit GearRotationModule(GearController& gear) : AGearModule(gear) {}

    Announcement<GearController&> OnGearRotated;  // after each step that it takes

    virtual bool RotateWithNeighbors() const { return true; }
    virtual bool JumpToTargetRotationOnPlacement() const { return true; }
    // A step from the gear on that peg, or from none. Some kinds also count steps that turn nothing.
    virtual void Rotate(float rotation, const Ref<GearPeg>& previousPeg, bool isAccepted);
    // Whether this gear turns with one on that peg.
    bool ValidateRotation(const GearPeg* previousPeg) const;
    bool AcceptsMotion(Cell own, Cell other) const;  // the same if it stood on `own`
    static MotionBlockDirection GetMotionDirection(Cell root, Cell target);

    void TryWiggle(float rotation);  // shows that it refuses a step, if SetWiggleOnFailedRotation is on
    void PunchRotation(float punch, float duration);

    void JumpToHolderRotation(const IGearHolder& holder);
    void AlignTargetToHolder(const IGearHolder& holder);  // eases into place
    void CopyRotationTo(GearRotationModule& other) const;

    // Multiply the speed at which the picture follows its target rotation.
    void SetRotationSpeedMultiplier(float target) { _targetRotationSpeedMultiplier = target; }
    void SetMinRotationSpeedMultiplier(float minimum) {
        _minRotationSpeedMultiplier = minimum > 0 ? minimum : 0;
    }
    void ResetRotationSpeedMultiplier() {
        _targetRotationSpeedMultiplier = _currentRotationSpeedMultiplier = 1;
    }
    void MuteRotateAudio(bool mute) const;

    float TargetRotation() const { return _targetRotation; }
    void SetTargetRotation(float rotation) { _targetRotation = rotation; }
    float CurrentRotation() const { return _rotationValue; }
    void SetWiggleOnFailedRotation(bool wiggles) { _wiggleOnFailedRotation = wiggles; }

    void LateTick() override { UpdateRotation(); }
    void OnStateChanged(GameState state) override;

protected:
    virtual void UpdateRotation();
    void SetCurrentRotation(float rotation);  // turns the picture

private:
    float NearestHolderRotation(const IGearHolder& holder) const;

    float _rotationValue = 0;
    float _targetRotation = 0;
    bool _wiggleOnFailedRotation = false;
    Tween _rotationPunch;
    float _targetRotationSpeedMultiplier = 1;
    float _currentRotationSpeedMultiplier = 1;
    float _minRotationSpeedMultiplier = 0;
};

}  // namespace ombrik
