/*
 * Drives the icon's motion and two particle effects from how full the spawner is. Each update
 * first looks for effects until the gear's rarity is known, then compares the display module's
 * fill value with two thresholds, one for the charging particles and one for the tremble. A
 * release arrives through OnObjectSpawned and ends both before the icon jumps. The tweens start
 * from the resting position and scale read on the first frame, so stopping one means putting that
 * pose back.
 */
#include "board/production/GearSpawnerFillAnimator.h"

#include "battlefield/stage/IsInCombat.h"
#include "board/modules/GearLockModule.h"
#include "board/production/GearSpawnerController.h"
#include "common/config/BoardVariants.h"
#include "items/gears/Gear.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearSpawnerFillAnimator, _shakeMaxStrength, _shakeInterval, _shakeVibrato, _shakeRandomness,
         _popPunchStrength, _popDuration, _popVibrato, _popElasticity, (_chargingVfx, Optional),
         (_popVfx, Optional), _chargingVfxThreshold, (_baseReferenceContainer, Optional),
         (_spawnerReferenceContainer, Optional), (_iconRoot, Optional))
DESCRIBE(ProductionGearsVisualsAB, _defaultNumberRoot, _abNumberRoot, (_backgroundRenderer, Optional),
         (_abBackgroundSprite, Optional))

void GearSpawnerFillAnimator::OnCreated() {
    _spawnerController = Owner()->GetComponent<GearSpawnerController>();
    _icon = _iconRoot;
    // Without an icon root the displayed icon's object is used. If that is missing too, _icon
    // stays null and only the particles work.
    if (!_icon && _baseReferenceContainer && _baseReferenceContainer->DisplayIcon)
        _icon = _baseReferenceContainer->DisplayIcon->Owner();
}

void GearSpawnerFillAnimator::OnFirstFrame() {
    // The resting pose has to be read before a tween here touches the icon, or StopShaking and Pop
    // would restore a displaced one.
    if (_icon) {
        _originalLocalPosition = _icon->LocalPosition();
        _originalLocalScale = _icon->LocalScale();
    }
    _spawnerController->OnObjectSpawned.Add(this, &GearSpawnerFillAnimator::Pop);
}

void GearSpawnerFillAnimator::Update() {
    if (!_vfxResolved) ResolveEffects();
    Shake();
}

// Leaves _vfxResolved off while there is no rarity, so that Update tries again next frame. Effects
// set in the template win over those of the rarity, and either may stay null.
void GearSpawnerFillAnimator::ResolveEffects() {
    const auto rarity = _spawnerController->Data ? _spawnerController->Data->Rarity() : nullptr;
    if (!rarity) return;
    auto parent = _spawnerReferenceContainer ? _spawnerReferenceContainer->SpawnerVfxRoot : nullptr;
    if (!parent) parent = Owner();
    if (!_chargingVfx && rarity->SpawnerChargingVfxPrefab)
        _chargingVfx = Instantiate(rarity->SpawnerChargingVfxPrefab, parent)->GetComponent<ParticleSystem>();
    if (!_popVfx && rarity->SpawnerPopVfxPrefab)
        _popVfx = Instantiate(rarity->SpawnerPopVfxPrefab, parent)->GetComponent<ParticleSystem>();
    _vfxResolved = true;
}

void GearSpawnerFillAnimator::Shake() {
    const float fill = _spawnerController->DisplayModule().CurrentFillValue();
    // A gear that is full but waiting to launch keeps trembling even during its cooldown.
    const bool canCharge = IsInCombat() &&
                           (!_spawnerController->IsOnCooldown() || _spawnerController->PendingLaunch()) &&
                           !_spawnerController->LockModule().IsFrozen();
    if (!canCharge || fill < _chargingVfxThreshold)
        StopCharging();
    else if (_chargingVfx && !_chargingVfx->IsPlaying())
        _chargingVfx->Play();

    if (!canCharge || fill < SHAKE_FILL_THRESHOLD) {
        StopShaking();
        return;
    }
    _shakeTimer -= static_cast<float>(Clock::DeltaTime());
    if (!_icon || _shakeTimer > 0) return;
    StopShaking();
    // Strength grows linearly from the threshold to a full gear: a fill of 0.775 gives 0.225 /
    // 0.45 = 0.5, so half of _shakeMaxStrength.
    const float strength =
        Clamp01((fill - SHAKE_FILL_THRESHOLD) / (1 - SHAKE_FILL_THRESHOLD)) * _shakeMaxStrength;
    _shakeTween = Tween::LocalMove(_icon, {strength, strength, 0}, _shakeInterval);
    _shakeTween.AsShake(_shakeVibrato, _shakeRandomness);
    _shakeTimer = _shakeInterval;
}

// A timer of 0 marks an icon at rest. A shake that ended by itself leaves another value there, so
// the position is still restored once.
void GearSpawnerFillAnimator::StopShaking() {
    if (!_shakeTween.IsActive() && _shakeTimer == 0) return;
    _shakeTween.Kill();
    if (_icon) _icon->SetLocalPosition(_originalLocalPosition);
    _shakeTimer = 0;
}

void GearSpawnerFillAnimator::StopCharging() {
    if (_chargingVfx && _chargingVfx->IsPlaying())
        _chargingVfx->Stop(true, ParticleStop::StopEmittingAndClear);
}

void GearSpawnerFillAnimator::Pop(GearSpawnerController&, Ref<SceneObject>) {
    StopCharging();
    if (!IsInCombat()) return;
    if (_icon) {
        StopShaking();
        _popTween.Kill();
        // A killed punch leaves the scale wherever it was. Without this reset, quick releases
        // would add up and the icon would drift in size.
        _icon->SetLocalScale(_originalLocalScale);
        _popTween = Tween::Scale(_icon, _originalLocalScale * _popPunchStrength, _popDuration);
        _popTween.AsPunch(_popVibrato, _popElasticity);
    }
    if (_popVfx) _popVfx->Play();
}

void GearSpawnerFillAnimator::OnDisabled() {
    StopCharging();
    StopShaking();
}

// The icon can belong to another object, so its tweens are ended here explicitly.
void GearSpawnerFillAnimator::OnDestroyed() {
    _shakeTween.Kill();
    _popTween.Kill();
}

// Exactly one of the two number roots is left active; the background changes only in the variant.
void ProductionGearsVisualsAB::OnCreated() {
    const bool isOn = ABTestingProductionGearsVisualsConfig::IsEnabled();
    _defaultNumberRoot->SetActive(!isOn);
    _abNumberRoot->SetActive(isOn);
    if (isOn && _backgroundRenderer) _backgroundRenderer->SetSprite(_abBackgroundSprite);
}

}  // namespace ombrik
