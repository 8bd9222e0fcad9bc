/*
 * Declares the component that animates a spawner's icon by its fill, and a separate one that
 * switches the look of production gears for a test. The first keeps its tuning values and optional
 * references apart from what it finds out at run time: the icon, its resting pose, the running
 * tweens and the shake timer.
 */
#pragma once

#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearBaseReferenceContainer;
class GearSpawnerController;
class GearSpawnerReferenceContainer;
class ParticleSystem;

// Lets the icon of a spawner tremble while it fills up, and jump when it releases.
class GearSpawnerFillAnimator : public Component {
    DESCRIBED_CLASS(GearSpawnerFillAnimator, Component)

public:
    // The tremble starts here with no strength and reaches _shakeMaxStrength at a fill of 1.
    static constexpr float SHAKE_FILL_THRESHOLD = 0.55f;

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    void ResolveEffects();
    void Shake();
    void StopShaking();
    void StopCharging();
    void Pop(GearSpawnerController& spawner, Ref<SceneObject> object);

    float _shakeMaxStrength = 0.04f;
    // Both the length of one shake and the pause until the next is started, so shakes follow each
    // other without overlapping.
    float _shakeInterval = 0.25f;
    int _shakeVibrato = 25;
    float _shakeRandomness = 90;
    // A share of the resting scale, not an absolute size.
    float _popPunchStrength = 0.25f;
    float _popDuration = 0.35f;
    int _popVibrato = 1;
    float _popElasticity = 0.5f;
    Ref<ParticleSystem> _chargingVfx, _popVfx;  // when null, those of the gear's rarity
    float _chargingVfxThreshold = 0.85f;
    Ref<GearBaseReferenceContainer> _baseReferenceContainer;
    Ref<GearSpawnerReferenceContainer> _spawnerReferenceContainer;
    Ref<SceneObject> _iconRoot;

    Ref<GearSpawnerController> _spawnerController;
    Ref<SceneObject> _icon;
    Vec3 _originalLocalPosition, _originalLocalScale;
    Tween _shakeTween, _popTween;
    // Seconds until the next shake; 0 while the icon rests.
    float _shakeTimer = 0;
    bool _vfxResolved = false;
};

class SpriteRenderer;
class Sprite;

// Another look of production gears, for a variant test.
class ProductionGearsVisualsAB : public Component {
    DESCRIBED_CLASS(ProductionGearsVisualsAB, Component)

public:
    void OnCreated() override;

private:
    Ref<SceneObject> _defaultNumberRoot, _abNumberRoot;
    Ref<SpriteRenderer> _backgroundRenderer;
    Ref<Sprite> _abBackgroundSprite;
};

}  // namespace ombrik
