/*
 * Throws an object with physics impulses and, once it comes down to a chosen height, puts its
 * payload in its place. Begin runs as a routine from the first frame: it settles the resting angle
 * and the height, waits for one step of physics, then calls Launch and sets _isThrown. Update
 * waits for that flag and for the delay before it calls Convert, while FixedUpdate only turns the
 * body. Convert and a change to a state other than combat both end by destroying the owner.
 */
#include "battlefield/units/FallingEntityController.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopSortingController.h"
#include "common/utility/MiscUtility.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Renderer.h"
#include "platform/physics/Collider.h"

namespace ombrik {

DESCRIBE(FallAngleChance, RotationValue, DoRoll, Probability)
DESCRIBE(VelocityProfile, VelocityMode, ForceRange, CenterOffsetRange, YPowerRange, DelayTimer, UseCollider)
DESCRIBE(FallingEntityController, _allFallAngleChances, _velocityProfile, (_deathVFX, Optional),
         (_itemSpawn, Optional), _rigidbody, (_sortingController, Optional))

namespace {

constexpr float UpwardArcOvershoot = 0.5f;
constexpr float LaunchVelocityForceDivisionValue = 5;
constexpr int TreadmillLayers = 128;

float Draw(Vec2 range) { return Random::Shared().Float(range.X, range.Y); }

}  // namespace

void FallingEntityController::OverrideYPosition(float y) {
    _finalYPosition = y;
    _overrideY = true;
}

void FallingEntityController::OverrideSortingOrder(int order) {
    _hasSortingOrderOverride = true;
    if (const auto group = Owner()->GetComponent<SortingGroup>()) group->SetSortingOrder(order);
}

Ref<CharacterManager> FallingEntityController::GetSpawnManager() const {
    return TroopHelper::GetCharacterManager(true);
}

void FallingEntityController::OnFirstFrame() { StartRoutine(Begin()); }

Routine FallingEntityController::Begin() {
    if (!_allFallAngleChances.empty()) {
        std::vector<MiscUtility::Weighted<FallAngleChance>> chances;
        for (const auto& chance : _allFallAngleChances) chances.emplace_back(chance.Probability, chance);
        _restingAngle = MiscUtility::GetWeightedRandomResult(chances).second;
    }
    if (!_overrideY) _finalYPosition = GetSpawnManager()->GetYSpawnAwayFromLast();
    GameStateManager::Instance()->OnStateChanged.Add(this, &FallingEntityController::OnGameStateChanged);
    // Frames may run during this wait with the body at rest. A speed of 0 passes the test for
    // falling in Update, so without _isThrown an object below its landing height would convert
    // before it was thrown.
    co_await wait::FixedStep();
    if (!_velocityProfile.UseCollider) {
        for (const auto& collider : Owner()->GetComponentsInChildren<Collider>(true))
            collider->SetEnabled(false);
    }
    Launch();
    _isThrown = true;
}

void FallingEntityController::Launch() {
    const float force = Draw(_velocityProfile.ForceRange);
    _rigidbody->AddImpulse({0, Draw(_velocityProfile.YPowerRange)});
    // The sideways impulse grows with the distance: with a force of 4 and a view 10 units to the
    // right it is 4 * 10 / 5 = 8, beside 4 upwards.
    const auto toCenter = [&](float offset) {
        const auto stage = CameraManager2D::Instance();  // the table's camera may still be moving
        const auto view = stage ? stage->Owner() : Camera::Main()->Owner();
        const float way = view->Position().X - Owner()->Position().X + offset;
        _rigidbody->AddImpulse({force * way / LaunchVelocityForceDivisionValue, force});
    };
    switch (_velocityProfile.VelocityMode) {
        case InitialVelocityMode::None:
            break;
        case InitialVelocityMode::Random:
            _rigidbody->AddImpulse(Random::Shared().InUnitCircle().Normalized() * force);
            break;
        case InitialVelocityMode::RandomUp:
            _rigidbody->AddImpulse({force * Random::Shared().InUnitCircle().Normalized().X, force});
            break;
        case InitialVelocityMode::TowardsCenter:
            toCenter(0);
            break;
        case InitialVelocityMode::CenterOffset:
            toCenter(Draw(_velocityProfile.CenterOffsetRange));
            break;
    }
    // An object whose peak stays below the landing height would convert at the peak and jump up to
    // its place. sqrt(2 * g * h) is the speed that just reaches h: for a rise of 3 and a gravity
    // of 10 that is sqrt(70), about 8.4. A faster throw keeps its speed.
    const float rise = _finalYPosition - Owner()->Position().Y;
    const float gravity = std::abs(Physics::Gravity.Y) * _rigidbody->GravityScale;
    if (_guaranteeUpwardArc && rise > 0 && gravity > 0)
        _rigidbody->Velocity.Y =
            std::max(_rigidbody->Velocity.Y, std::sqrt(2 * gravity * (rise + UpwardArcOvershoot)));
    OnThrown.Raise();
}

void FallingEntityController::Update() {
    // Sorted by where it will land, not by where it is, so its depth doesn't change in flight.
    if (_sortingController && !_hasSortingOrderOverride) _sortingController->UpdateSorting(_finalYPosition);
    const auto seconds = static_cast<float>(Clock::DeltaTime());
    if (_velocityProfile.DelayTimer > 0) {
        _velocityProfile.DelayTimer -= seconds;
    } else if (_isThrown && _rigidbody->Velocity.Y <= 0 &&
               _finalYPosition >= Owner()->Position().Y + _rigidbody->Velocity.Y * seconds) {
        // The test looks one frame ahead: at height 1.1 with a speed of -10 and a frame of 0.02 s
        // it would reach 0.9, so it lands at 1 now instead of sinking below.
        Convert();
    }
}

// Turns upright in the air, and to its resting angle above a treadmill.
void FallingEntityController::FixedUpdate() {
    if (_allFallAngleChances.empty()) return;
    const Vec2 above = Vec2::Of(Owner()->Position() + Vec3{0, 1, 0});
    const bool isOnTreadmill = Physics::RayCast(above, {0, -1}, 5, TreadmillLayers).has_value();
    const auto seconds = static_cast<float>(Clock::FixedDeltaTime());
    // _rollAdder is never reset, and above a treadmill the whole sum is added in each step, so the
    // spin gets faster the longer it touches something.
    if (_isColliding && _restingAngle.DoRoll) _rollAdder += 90 * seconds;

    const float old = _rigidbody->Angle(), part = Clamp01(8 * seconds);
    // Each case covers a part of the remaining angle. In the air, the last one takes the short way
    // from 350 degrees to 360, while a rolling object turns only forwards: from 10 it goes on to
    // 360, not back to 0.
    float way;
    if (isOnTreadmill)
        way = (_restingAngle.RotationValue - old) * part + _rollAdder;
    else if (_restingAngle.DoRoll)
        way = (std::ceil(old / 360) * 360 - old) * part;
    else
        way = -std::remainder(old, 360.0f) * part;

    // The turn is about the centre of mass, so the position has to be moved along with the angle.
    const Vec3 center = _rigidbody->CenterOfMass();
    const Quaternion turn = Quaternion::FromEuler({0, 0, way});
    Owner()->SetPosition(center + turn.Rotate(Owner()->Position() - center));
    _rigidbody->SetAngle(old + way);
    _isColliding = false;
}

Vec3 FallingEntityController::LandingPlace() const {
    const Vec3 position = Owner()->Position();
    return {position.X, _finalYPosition, position.Z};
}

void FallingEntityController::Convert() {
    const auto item = Instantiate(_itemSpawn);
    if (const auto gear = item->GetComponent<IGear>()) gear->SetPower(_power);
    if (const auto area = item->GetComponent<IAreaOfEffectGear>())
        area->SetAreaOfEffectMultiplier(_areaOfEffectMultiplier);
    item->SetLocalScale(item->LocalScale() * _areaOfEffectMultiplier);
    item->SetPosition(LandingPlace());
    Destroy(Owner());
}

void FallingEntityController::OnGameStateChanged(GameState state) {
    if (state == GameState::Combat) return;
    if (_deathVFX && Display::IsOpen()) {
        _deathVFX->SetActive(true);
        // Detached first, or it would be destroyed together with the owner.
        _deathVFX->SetParent(nullptr);
    }
    Destroy(Owner());
}

}  // namespace ombrik
