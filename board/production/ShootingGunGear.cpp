/*
 * Lets a spawner gear fire a magazine of bullets instead of releasing one object. DoSpawnAction
 * fills the magazine, and Update then aims and shoots each frame until it is empty, when the gun
 * turns back to its first direction. _currentDelay is the clock between shots and starts below
 * zero to leave time for aiming. Board and battlefield can have separate cameras, so positions and
 * directions pass through PlaceOverField and AsSeen between the two.
 */
#include "board/production/ShootingGunGear.h"

#include <algorithm>

#include "battlefield/projectiles/BulletController.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "board/modules/ShootingGunMergeModule.h"
#include "common/components/AudioSourceVariable.h"
#include "common/utility/MiscUtility.h"
#include "items/balancing/DataProvider.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The parts marked optional are checked before use; the others are used without a check and must
// be set.
DESCRIBE(GunDisplayIconReference, BulletSpawnTransform, (MuzzleSystem, Optional))
DESCRIBE(ShootingGunGear, _displayIconReference, _gunTransform, (_shootingAnimator, Optional),
         (_shootSource, Optional), _gunDisplayRotation)

namespace {

// An idle gun's clock rests at minus this value, so its first shot comes this much later than the
// delay between shots.
constexpr float AimingSeconds = 0.5f;

Vec3 RightOf(const SceneObject& object) { return object.Rotation().Rotate({1, 0, 0}); }
Vec3 Turned(Vec3 direction, float degrees) {
    return Quaternion::FromEuler({0, 0, degrees}).Rotate(direction);
}

}  // namespace

std::unique_ptr<GearMergeModule> ShootingGunGear::CreateMergeModule() {
    return std::make_unique<ShootingGunMergeModule>(*this);
}

void ShootingGunGear::OnFirstFrame() {
    GearSpawnerController::OnFirstFrame();
    _defaultLookDirection = RightOf(*_gunTransform);
    _gunData = GetDataProvider()->Gears().Get<GunComponent>(gearName);
    _currentDelay = -_gunData.StartingDelay;
    // Read from the object that bullets are instantiated from, as Aim needs the speed before a
    // bullet exists.
    _bulletSpeed = Parts()->SpawnObject->GetComponent<BulletController>()->MovementSpeed();
}

void ShootingGunGear::DoSpawnAction() {
    // Replaces what is left instead of adding to it, so shots do not pile up.
    _currentAmmo = _gunData.ShotsPerMagazine;
    // There is no object to hand over yet; the bullets are created later by ShootBullet.
    InvokeOnObjectSpawned(nullptr);
}

void ShootingGunGear::StateChanged(GameState state) {
    GearSpawnerController::StateChanged(state);
    // Leaving combat drops the remaining shots, and Update then lets the gun rest.
    if (state != GameState::Combat) _currentAmmo = 0;
}

// It empties its magazine.
float ShootingGunGear::ReleaseSeconds() const {
    // Matches the clock in Aim: with 5 shots 0.2 seconds apart, the first comes after 0.7 seconds
    // and the last after 0.5 + 5 * 0.2 = 1.5.
    return AimingSeconds + static_cast<float>(_gunData.ShotsPerMagazine) * _gunData.DelayBetweenShots;
}

float ShootingGunGear::GetProductionDisplayValue(float output) const {
    // Counts shots and not magazines: 5 shots at a base value of 0.2 show 1.
    return static_cast<float>(_gunData.ShotsPerMagazine) *
           GearSpawnerController::GetProductionDisplayValue(output);
}

void ShootingGunGear::Update() {
    if (_currentAmmo < 1) {
        _currentDelay = -AimingSeconds;
        TurnTowards(_defaultLookDirection);
    } else {
        StartCooldown();  // the cooldown starts after the last shot
        _currentDelay += static_cast<float>(Clock::DeltaTime());
        Aim();
    }
    GearSpawnerController::Update();
}

void ShootingGunGear::Aim() {
    const auto targeting = GetTargetingService();
    if (targeting->IsSpellTargetingActive())
        _targetEnemy = targeting->ResolveSpellLock(_targetLock, *Caster());
    if (!_targetEnemy) {
        // Waiting without a target must not save up shots. With a delay of 0.2 the clock is held
        // at -0.3 or below, so a new target still leaves half a second to turn.
        _currentDelay = std::min(_currentDelay, _gunData.DelayBetweenShots - AimingSeconds);
        const auto& enemies = TroopHelper::GetAllyTroops(false);
        if (targeting->IsSpellTargetingActive() || enemies.empty())
            TurnTowards(_defaultLookDirection);
        else
            _targetEnemy = MiscUtility::GetRandom(enemies);
        return;
    }
    const Vec3 gun = PlaceOverField(*_gunTransform);
    const Vec3 place = _targetEnemy->Owner()->Position();
    const auto movement = _targetEnemy->MovementController;
    // Distance divided by bullet speed is the flight time, so the gun aims where the target will
    // be: 12 units at a speed of 6 look 2 seconds ahead. Targets without a movement controller get
    // a fixed offset.
    const Vec3 aim =
        movement ? movement->GetTargetLead((place - gun).Length() / _bulletSpeed) : place - Vec3{0.5f, 0, 0};
    const Vec3 way = aim - gun;
    const float length = way.Length();
    // A target right at the gun gives a zero vector instead of a division by zero.
    const Vec3 direction = length > 1e-5f ? Vec3{way.X / length, way.Y / length, 0} : Vec3{};
    TurnTowards(Turned(AsSeen(direction), _gunDisplayRotation));
    // At most one shot is fired per frame.
    if (_currentDelay < _gunData.DelayBetweenShots) return;
    ShootGun();
    _currentDelay -= _gunData.DelayBetweenShots;  // the rest counts for the next shot, or long frames slow it
}

void ShootingGunGear::TurnTowards(Vec3 direction) {
    const Vec3 right = RightOf(*_gunTransform);
    // Moves 8 * DeltaTime of the way, about 13 percent at 60 frames per second, and never past the
    // goal.
    const Vec3 next = right + (direction - right) * Clamp01(8 * Clock::DeltaTime());
    // Opposite directions can cancel out halfway. The gun then keeps its rotation for this frame,
    // as a zero vector has no direction.
    if (next.Length() <= 1e-5f) return;
    const auto rotation = Quaternion::Between({1, 0, 0}, next);
    _gunTransform->SetRotation(rotation);
    for (const auto& icon : MergedIcons()) icon->Owner()->SetRotation(rotation);
}

const std::vector<Ref<GunDisplayIconReference>>& ShootingGunGear::MergedIcons() {
    // The cast relies on CreateMergeModule building a ShootingGunMergeModule; the two must change
    // together.
    return static_cast<ShootingGunMergeModule&>(MergeModule()).MergedIconReferences();
}

void ShootingGunGear::ShootGun() {
    // A copy, so that adding the gear's own gun leaves the merge module's list alone.
    auto icons = MergedIcons();
    if (icons.empty()) icons.push_back(_displayIconReference);
    // Each gun fires the full count: 2 bullets per shot from 3 guns make 6 bullets but use up one
    // shot.
    for (int i = 0; i < _gunData.BulletsPerShot; ++i) {
        for (const auto& icon : icons) ShootBullet(*icon->BulletSpawnTransform);
    }
    for (const auto& icon : icons) {
        if (icon->MuzzleSystem) icon->MuzzleSystem->Play();
    }
    if (_shootSource) _shootSource->Play();
    if (_shootingAnimator) _shootingAnimator->SetTrigger("Shoot");
    // Update stops restarting the cooldown once the magazine is empty, so it runs from here.
    if (--_currentAmmo < 1) StartCooldown();
}

void ShootingGunGear::ShootBullet(const SceneObject& spawnTransform) {
    const auto bullet = Instantiate(Parts()->SpawnObject, PlaceOverField(spawnTransform));
    // Only bullets that are gears themselves take over the power of this one.
    if (const auto gear = bullet->GetComponent<IGear>()) gear->SetPower(Power());
    // Spreads evenly to both sides, in degrees.
    const float angle = Random::Shared().Float(-_gunData.ShotAngleRandomness, _gunData.ShotAngleRandomness);
    const Vec3 direction = Turned(AsSeen(RightOf(spawnTransform)), angle);
    bullet->GetComponent<BulletController>()->Direction = direction;
    bullet->SetRotation(Quaternion::Between({1, 0, 0}, direction));
}

// Whether the battlefield has a camera of its own, so that the board is shown below it. Then shots come from
// above the view.
bool ShootingGunGear::IsBelowField() {
    const auto field = CameraManager2D::Instance();
    return field && field->Cam() != Camera::Main();
}

Vec3 ShootingGunGear::PlaceOverField(const SceneObject& muzzle) {
    if (!IsBelowField()) return muzzle.Position();
    // Not null here, since IsBelowField has already checked it.
    const auto field = CameraManager2D::Instance();
    // Keeps the horizontal place of the muzzle and starts at the upper edge of the field.
    return {field->ConvertFrom3DWorldspace(muzzle.Position()).X, field->Field().Max().Y, 0};
}

// If the battlefield lies above the board, the gun points upwards, though its shots fall.
Vec3 ShootingGunGear::AsSeen(Vec3 direction) {
    // Mirroring twice restores the direction, so the same method serves Aim, from field to gun,
    // and ShootBullet, from gun to field.
    return IsBelowField() ? Vec3{direction.X, -direction.Y, direction.Z} : direction;
}

}  // namespace ombrik
