/*
 * Drives gears that turn by themselves and push the chains of gears beside them. In each late tick
 * UpdateRotation works out the step from the base speed, the combat ramp, the slowdown left by
 * earlier pushes, full power and the blessing; PushNeighbors then pushes the sides that the arm
 * has just passed, which feeds the slowdown that the next frame reads. GetEffectivePeriodSeconds
 * predicts this motion with formulas instead of frames, so a change to the slowdown in one has to
 * be matched in the other.
 */
#include "board/grid/GearSpinnerController.h"

#include <algorithm>
#include <cmath>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/IsInCombat.h"
#include "board/grid/Angles.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "common/components/AudioSourceVariable.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(GearSpinnerController, _accelerationRatePerSecond, _slowdownPerHit,
         _maxSlowdownEffectPercentOfMaxSpeed, _upRotationValue, _rightRotationValue, _downRotationValue,
         _leftRotationValue, _rotationSpeedPerSecond, _rotationSpeedPerSecondMin,
         _timeUntilFullSlowdownReached, _timeUntilFullSlowdownReachedDelay, _allFullPowerSystems,
         (_electroSource, Optional), (_powerUpSource, Optional))
DESCRIBE(GearDefaultSpinnerController)

float GearSpinnerController::SpeedBlessing() {
    static Ref<BlessingsService> blessings;  // cached, because many gears ask for it in every frame
    if (!blessings) blessings = BaseGameContext::TryGet<BlessingsService>();
    return blessings ? blessings->GetBlessingIncreaseMultiplier(BlessingType::Speed) : 1;
}

std::unique_ptr<GearRotationModule> GearSpinnerController::CreateRotationModule() {
    return std::make_unique<SpinnerRotationModule>(*this);
}

// Spinners can't be moved, merged or sold.
void GearSpinnerController::PostInitialize() {
    GearController::PostInitialize();
    LockModule().AddLock(this, LockType::PermanentLocked, true, true);
    LockModule().SetStaticStatus(true);
    const auto bus = GetNotificationService();
    for (const auto* event : {&NotificationMeta::ActivateBlessing, &NotificationMeta::DeactivateBlessing})
        bus->Subscribe(*event, this, &GearSpinnerController::BlessingsChanged);
}

void GearSpinnerController::BlessingsChanged(NotificationEventData) {
    GearGridController::BoardHasChanged();
    if (const auto board = GearGridController::Instance()) board->UpdateAllSpawners();
}

void GearSpinnerController::StateChanged(GameState state) {
    GearController::StateChanged(state);
    // The cast holds only while CreateRotationModule makes a SpinnerRotationModule.
    static_cast<SpinnerRotationModule&>(RotationModule()).RestartRamp();
}

std::string GearSpinnerController::Peculiarity() const {
    if (_rotationSpeedPerSecond <= UsualSpeed) return {};
    return Localization::GetTranslation("l_gear_spinsFast");
}

void GearSpinnerController::Update() {
    GearController::Update();
    if (!_fullPowerActive) return;
    _fullPowerTimer -= static_cast<float>(Clock::DeltaTime());
    if (_fullPowerTimer > 0) return;
    // GetSpeedBurstMultiplier falls back to 1 at once, while the picture slows gradually, because
    // UpdateRotation eases _fullPowerLerpValue towards 0.
    _fullPowerActive = false;
    if (_electroSource) _electroSource->Owner()->GetComponent<AudioSource>()->Stop();
    for (const auto& system : _allFullPowerSystems) system->Stop();
}

void GearSpinnerController::TriggerFullPower(float duration, float multiplier) {
    // Read before the fields below change, to tell whether the burst grew. With a multiplier of 2
    // the first call goes from 1 to 2 and updates production; a second one during the burst finds
    // 2 already and just renews the timer.
    const float previous = GetSpeedBurstMultiplier();
    if (!_fullPowerActive) {
        if (_powerUpSource) _powerUpSource->Play();
        if (_electroSource) _electroSource->Play();
        for (const auto& system : _allFullPowerSystems) system->Play();
    }
    _fullPowerActive = true;
    _fullPowerTimer = duration;
    _fullPowerMultiplier = multiplier;
    const auto board = GearGridController::Instance();
    if (!board || previous >= GetSpeedBurstMultiplier()) return;
    GearGridController::BoardHasChanged();
    board->UpdateAllProduction();
}

float GearSpinnerController::GetSpeedBurstMultiplier() const {
    return _fullPowerActive ? std::max(_fullPowerMultiplier, 1.0f) : 1;
}

float GearSpinnerController::ArmAngle(Cell side) const {
    if (side.X == 0) return side == Cell::Above ? _upRotationValue : _downRotationValue;
    return side == Cell::Right ? _rightRotationValue : _leftRotationValue;
}

// Solves distance = initialSpeed * t + acceleration * t * t / 2 for the positive t, so the
// acceleration must not be 0. From a speed of 60 with an acceleration of 90, 25 degrees take
// (sqrt(3600 + 4500) - 60) / 90 = 1/3 of a second.
float GearSpinnerController::SolveTraversalTime(float initialSpeed, float acceleration, float distance) {
    return (std::sqrt(initialSpeed * initialSpeed + 2 * acceleration * distance) - initialSpeed) /
           acceleration;
}

// The course of the speed after a push. While `slowdown` is greater than the spinner allows, it turns at its
// lowest speed; then it speeds up evenly.
GearSpinnerController::Arc GearSpinnerController::ArcAfter(float slowdown) const {
    const float speed = _rotationSpeedPerSecond, acceleration = _accelerationRatePerSecond;
    const float most = speed * _maxSlowdownEffectPercentOfMaxSpeed;
    Arc arc;
    // With a speed and acceleration of 90 and a share of 0.8, `most` is 72. A slowdown of 90 then
    // means 0.2 seconds at 18 degrees a second, or 3.6 degrees, followed by 0.8 seconds of
    // speeding up over 43.2 degrees.
    if (slowdown > most) {
        arc.FirstSeconds = (slowdown - most) / acceleration;
        arc.FirstDegrees = (speed - most) * arc.FirstSeconds;
    }
    arc.RestSlowdown = std::min(slowdown, most);
    if (arc.RestSlowdown > 0) {
        arc.RestSeconds = arc.RestSlowdown / acceleration;
        arc.RestDegrees = (speed - arc.RestSlowdown) * arc.RestSeconds +
                          acceleration * arc.RestSeconds * arc.RestSeconds / 2;
    }
    return arc;
}

float GearSpinnerController::GetResidualSlowdown(float initialSlowdown, float arcDegrees) const {
    const Arc arc = ArcAfter(initialSlowdown);
    const float acceleration = _accelerationRatePerSecond;
    // FirstDegrees is also 0 when the lowest speed is 0, so this test prevents a division by zero.
    // Inside the slow stretch RestSlowdown is the greatest slowdown allowed, which makes the
    // difference the lowest speed.
    if (arc.FirstDegrees > 0 && arcDegrees <= arc.FirstDegrees)
        return initialSlowdown - acceleration * arcDegrees / (_rotationSpeedPerSecond - arc.RestSlowdown);
    const float rest = arcDegrees - arc.FirstDegrees;
    if (arc.RestSlowdown <= 0 || arc.RestDegrees < rest) return 0;
    const float seconds = SolveTraversalTime(_rotationSpeedPerSecond - arc.RestSlowdown, acceleration, rest);
    return std::max(arc.RestSlowdown - acceleration * seconds, 0.0f);
}

float GearSpinnerController::GetArcTraversalTime(float initialSlowdown, float arcDegrees) const {
    const Arc arc = ArcAfter(initialSlowdown);
    if (arc.FirstDegrees > 0 && arcDegrees <= arc.FirstDegrees)
        return arcDegrees / (_rotationSpeedPerSecond - arc.RestSlowdown);
    const float rest = arcDegrees - arc.FirstDegrees;
    if (arc.RestSlowdown > 0 && rest <= arc.RestDegrees) {
        return arc.FirstSeconds + SolveTraversalTime(_rotationSpeedPerSecond - arc.RestSlowdown,
                                                     _accelerationRatePerSecond, rest);
    }
    // What lies beyond the recovery runs at full speed. With the default values a slowdown of 30
    // lasts for 25 degrees and 1/3 of a second, so an arc of 90 degrees takes 1/3 + 65 / 90, about
    // 1.06 seconds.
    return arc.FirstSeconds + arc.RestSeconds + (rest - arc.RestDegrees) / _rotationSpeedPerSecond;
}

float GearSpinnerController::GetEffectivePeriodSeconds() const {
    const auto board = GearGridController::Instance();
    if (!board || !CurrentPeg()) return GetEffectivePeriodSeconds(0);
    const auto gears = GearGridControllerHelpers::GetAdjacentGears(board->AllPegs, *CurrentPeg());
    return GetEffectivePeriodSeconds(static_cast<int>(gears.size()));
}

float GearSpinnerController::GetEffectivePeriodSeconds(int contacts) const {
    const float speed = _rotationSpeedPerSecond, blessing = SpeedBlessing();
    if (blessing <= 0) return 0;
    if (contacts == 0 || speed <= 0) return speed > 0 ? 360 / (blessing * speed) : 0;

    // The pushes are taken as evenly spread over the turn, even if the gears stand on adjoining
    // sides. Four of them make arcs of 90 degrees, so a default spinner needs about 4.22 seconds
    // instead of 4 at a blessing of 1.
    const float arc = 360 / static_cast<float>(contacts);
    // It starts with a single push; a few turns lead to the lasting value.
    float slowdown = std::min(_slowdownPerHit, speed);
    // Each round covers one arc: what is left of the slowdown at its end plus the next push,
    // capped at the speed as in PushNeighbors.
    for (int turn = 0; turn < 8; ++turn)
        slowdown = std::min(_slowdownPerHit + GetResidualSlowdown(slowdown, arc), speed);
    return GetArcTraversalTime(slowdown, arc) * static_cast<float>(contacts) / blessing;
}

SpinnerRotationModule::SpinnerRotationModule(GearSpinnerController& spinner)
    : GearRotationModule(spinner),
      _spinner(spinner),
      _currentRotationSpeed(spinner._rotationSpeedPerSecond) {}

void SpinnerRotationModule::RestartRamp() {
    _rotationSpeedSlowdownTimer = 0;
    _currentRotationSpeed = _spinner._rotationSpeedPerSecond;
}

void SpinnerRotationModule::UpdateRotation() {
    const float frameTime = static_cast<float>(Clock::DeltaTime());
    // Both are taken before they are updated, so this step uses what the last frame left. Only the
    // effective slowdown is capped here: the stored one may be greater, which holds the spinner at
    // its lowest speed for longer.
    const float speed = _currentRotationSpeed;
    const float slowdown =
        std::min(_netRotationSlowdown, speed * _spinner._maxSlowdownEffectPercentOfMaxSpeed);
    _netRotationSlowdown =
        MoveTowards(_netRotationSlowdown, 0, _spinner._accelerationRatePerSecond * frameTime);

    _currentRotationSpeed = _spinner._rotationSpeedPerSecond;
    if (IsInCombat()) {
        _rotationSpeedSlowdownTimer += frameTime;
        // With a delay of 10 and a duration of 30 seconds, the ramp is 0 until second 10 of the
        // combat, 0.5 at second 25 and 1 from second 40.
        const float ramp =
            Clamp01((_rotationSpeedSlowdownTimer - _spinner._timeUntilFullSlowdownReachedDelay) /
                    _spinner._timeUntilFullSlowdownReached);
        _currentRotationSpeed +=
            (_spinner._rotationSpeedPerSecondMin - _spinner._rotationSpeedPerSecond) * ramp;
    }
    // Closes a share of the gap equal to the frame time, so full power fades in and out. The clamp
    // stops a frame longer than a second from overshooting.
    _fullPowerLerpValue += ((_spinner._fullPowerActive ? 1 : 0) - _fullPowerLerpValue) * Clamp01(frameTime);

    double step = static_cast<double>(speed - slowdown) * frameTime *
                  ((_spinner._fullPowerMultiplier - 1) * _fullPowerLerpValue + 1);
    if (!NakamaManager::ReloadingGame()) step *= GearSpinnerController::SpeedBlessing();
    const float previous = CurrentRotation();
    const float next = std::fmod(previous + static_cast<float>(step), 360.0f);
    SetCurrentRotation(next);
    if (!Gear.PlacementModule().Selected()) PushNeighbors(previous, next);
}

void SpinnerRotationModule::PushNeighbors(float from, float to) {
    const auto peg = Gear.CurrentPeg();
    const auto board = GearGridController::Instance();
    if (!peg || !board) return;
    for (const Cell offset : {Cell::Above, Cell::Right, Cell::Below, Cell::Left}) {
        const float angle = _spinner.ArmAngle(offset);
        // The side lies ahead of the arm before the step, and at or behind it afterwards. Landing
        // exactly on it counts now but not again in the next frame, which starts with a difference
        // of 0.
        const bool hasPassed = SignedAngle(from, angle) > 0 && SignedAngle(to, angle) <= 0;
        // RotatePeg does the push itself, so it may run only for a side just passed. When it
        // returns 0, the push costs no speed.
        if (!hasPassed || board->RotatePeg(*peg, peg, false, offset) == 0) continue;
        _netRotationSlowdown =
            Clamp(_netRotationSlowdown + _spinner._slowdownPerHit, 0, _spinner._rotationSpeedPerSecond);
    }
}

}  // namespace ombrik
