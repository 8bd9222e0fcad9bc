/*
 * Turns a gear in two stages: Rotate moves _targetRotation, and UpdateRotation then brings the
 * drawn _rotationValue towards it bit by bit. Steps come from the grid, which can ask
 * ValidateRotation whether locks and blocked directions allow them. Placing a gear can set both
 * angles at once. Changes to the drawn angle go through SetCurrentRotation, which also turns the
 * sprite.
 */
#include "board/grid/GearRotationModule.h"

#include <algorithm>
#include <memory>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/Angles.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/production/ProductionVariants.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Clock.h"
#include "platform/data/Format.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

void GearRotationModule::Rotate(float rotation, const Ref<GearPeg>&, bool isAccepted) {
    if (!isAccepted) return;
    // Steps add up even if earlier ones aren't drawn yet: two of 30 degrees from 0 leave a target
    // of 60.
    _targetRotation += rotation;
    if (Display::IsOpen() && Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::Rotation);
    OnGearRotated.Raise(Gear);
}

bool GearRotationModule::ValidateRotation(const GearPeg* previousPeg) const {
    const auto peg = Gear.CurrentPeg();
    // Without both pegs there is no direction to test, so the lock alone decides.
    return peg && previousPeg ? AcceptsMotion(peg->Cell, previousPeg->Cell) : Gear.LockModule().CanRotate();
}

bool GearRotationModule::AcceptsMotion(Cell own, Cell other) const {
    if (!Gear.LockModule().CanRotate()) return false;
    const MotionBlockDirection blocked = Gear.baseReferenceContainer->AllMotionBlockDirections;
    // With Left and Up blocked, a push from (1, 3) on a gear at (2, 3) gives Left, nothing remains
    // after the mask, and the motion is refused. A cell in neither the same row nor the same
    // column gives None, which passes only if nothing is blocked.
    return blocked == MotionBlockDirection::None ||
           (GetMotionDirection(own, other) & ~blocked) != MotionBlockDirection::None;
}

MotionBlockDirection GearRotationModule::GetMotionDirection(Cell from, Cell to) {
    // A cell compared with itself counts as Left. Y grows downwards.
    if (from.Y == to.Y) return to.X - from.X < 1 ? MotionBlockDirection::Left : MotionBlockDirection::Right;
    if (from.X == to.X) return to.Y - from.Y < 1 ? MotionBlockDirection::Up : MotionBlockDirection::Down;
    return MotionBlockDirection::None;
}

void GearRotationModule::TryWiggle(float rotation) {
    if (_wiggleOnFailedRotation) PunchRotation(rotation < 0 ? -10 : 10, 1);
}

void GearRotationModule::PunchRotation(float punch, float duration) {
    // Only one punch is tracked, so the earlier one is completed before its handle is overwritten.
    _rotationPunch.Complete();
    const auto last = std::make_shared<float>(0);
    _rotationPunch = Tween::Value(0.0f, punch, duration, [this, last](float angle) {
        // Target and drawn angle move by the same change since the last call, so the distance
        // between them is kept and steps made meanwhile aren't lost. Angles of 0, 4 and 1 add 4
        // and then -3, a net 1.
        _targetRotation += angle - *last;
        SetCurrentRotation(_rotationValue + angle - *last);
        *last = angle;
    });
    _rotationPunch.AsPunch(5, 0.5f).BindTo(&Gear);
}

float GearRotationModule::NearestHolderRotation(const IGearHolder& holder) const {
    // Keeps full turns already made: at 350 with a signed angle of 10 the result is 360, so the
    // gear needn't spin back to 0.
    return _rotationValue + SignedAngle(_rotationValue, holder.DefaultRotation());
}

void GearRotationModule::JumpToHolderRotation(const IGearHolder& holder) {
    if (!JumpToTargetRotationOnPlacement()) return;
    _targetRotation = NearestHolderRotation(holder);
    SetCurrentRotation(_targetRotation);
}

void GearRotationModule::AlignTargetToHolder(const IGearHolder& holder) {
    _targetRotation = NearestHolderRotation(holder);
}

void GearRotationModule::CopyRotationTo(GearRotationModule& other) const {
    other._targetRotation = _targetRotation;
    other.SetCurrentRotation(_rotationValue);
}

void GearRotationModule::MuteRotateAudio(bool mute) const {
    if (Gear.audioContainer) Gear.audioContainer->Mute(GearAudio::Rotation, mute);
}

void GearRotationModule::OnStateChanged(GameState state) {
    const auto holder = Gear.CurrentGearHolder();
    if (state != GameState::Combat || !holder) return;
    // Takes the plain default angle, dropping whole turns, and shows it at once.
    _targetRotation = holder->DefaultRotation();
    SetCurrentRotation(_targetRotation);
}

void GearRotationModule::UpdateRotation() {
    const float frameTime = static_cast<float>(Clock::DeltaTime());
    // The multiplier changes by at most 3 per second: in a frame of 0.1 seconds it goes from 1 to
    // no more than 1.3.
    _currentRotationSpeedMultiplier =
        MoveTowards(_currentRotationSpeedMultiplier, _targetRotationSpeedMultiplier, 3 * frameTime);
    const float speed = std::max(_currentRotationSpeedMultiplier, _minRotationSpeedMultiplier);
    if (Gear.PlacementModule().Selected()) {
        // A gear in hand skips the gradual turn: its target is wrapped and shown at once.
        _targetRotation = WrapAngle(_targetRotation);
        SetCurrentRotation(_targetRotation);
    } else if (_rotationValue != _targetRotation) {
        const float step =
            speed * GetRemoteConfiguration<ABTestingPowerLoadAnimation>()->BaseRotationSpeed * frameTime;
        SetCurrentRotation(MoveTowards(_rotationValue, _targetRotation, step));
    }
    if (const auto& text = Gear.baseReferenceContainer->PowerLoadDebugText) {
        text->Owner()->SetActive(GearController::ShowPowerLoadDebugValue);
        if (GearController::ShowPowerLoadDebugValue) text->SetText(Format("{0:F2}x", speed));
    }
}

void GearRotationModule::SetCurrentRotation(float rotation) {
    if (rotation == _rotationValue) return;
    _rotationValue = rotation;
    Gear.baseReferenceContainer->GearSpriteRenderer->Owner()->SetLocalRotation(
        Quaternion::FromEuler({0, 0, rotation}));
}

}  // namespace ombrik
