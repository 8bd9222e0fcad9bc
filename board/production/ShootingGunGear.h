/*
 * Declares a spawner whose release loads a magazine, which Update then spends shot by shot on a
 * chosen target. The spawner base decides when a release happens; the overrides here change what
 * it does, how long it takes and which number is displayed.
 */
#pragma once

#include <memory>

#include "battlefield/targeting/TargetSelection.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

class ParticleSystem;
class TroopController;

// One gun on a gear; a merged gear has several.
class GunDisplayIconReference : public Component {
    DESCRIBED_CLASS(GunDisplayIconReference, Component)

public:
    Ref<SceneObject> BulletSpawnTransform;
    Ref<ParticleSystem> MuzzleSystem;
};

// A gear that aims at enemies and shoots. What it gathers energy for is the next magazine.
class ShootingGunGear : public GearSpawnerController {
    DESCRIBED_CLASS(ShootingGunGear, GearSpawnerController)

public:
    // The type is qualified because the method of the same name hides it inside the class.
    ombrik::GearType GearType() const override { return GearType::Spell; }
    bool IsTargetedSpell() const override { return true; }
    int CurrentAmmo() const { return _currentAmmo; }

    void OnFirstFrame() override;
    void Update() override;

protected:
    std::unique_ptr<GearMergeModule> CreateMergeModule() override;
    void DoSpawnAction() override;
    // Does nothing, as bullets are set up in ShootBullet.
    void ObjectSpawned(const Ref<SceneObject>&) override {}
    float ReleaseSeconds() const override;
    float GetProductionDisplayValue(float output) const override;
    void StateChanged(GameState state) override;

private:
    void Aim();
    void TurnTowards(Vec3 direction);
    const std::vector<Ref<GunDisplayIconReference>>& MergedIcons();  // none while one gun is enough
    // Uses up one shot, however many guns and bullets take part.
    void ShootGun();
    void ShootBullet(const SceneObject& spawnTransform);
    static bool IsBelowField();
    static Vec3 PlaceOverField(const SceneObject& muzzle);
    static Vec3 AsSeen(Vec3 direction);

    Ref<GunDisplayIconReference> _displayIconReference;
    Ref<SceneObject> _gunTransform;
    Ref<ombrik::Animator> _shootingAnimator;
    Ref<AudioSourceVariable> _shootSource;
    float _gunDisplayRotation = -15;  // degrees
    GunComponent _gunData;
    Ref<TroopController> _targetEnemy;
    // The direction at the first frame, to which the gun returns when idle.
    Vec3 _defaultLookDirection;
    // Seconds; a shot is due once this reaches the delay between shots, and negative values are
    // time to aim.
    float _currentDelay = 0;
    // Zero means that the gun rests.
    int _currentAmmo = 0;
    float _bulletSpeed = 0;
    // Carries the spell target from frame to frame.
    TargetLock _targetLock;
};

}  // namespace ombrik
