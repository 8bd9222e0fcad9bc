#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/pooling/ResourceManager.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"
#include "platform/motion/Ease.h"

namespace ombrik {

class SpriteRenderer;
class TroopHealthController;
class WorldText;

class GameplayConfig : public IRemoteConfig {
    DESCRIBED_CLASS(GameplayConfig, IRemoteConfig)

public:
    static Ref<GameplayConfig> GetConfig();

    bool ShowHealthBarText = true;
};

// The bar above a unit: a hit takes a piece off at once, which lingers for a moment in another colour; healing flows in.
// Units at full health have none, unless content shows it always, and that of others fades when nothing happens to them.
class HealthBarController : public Component, public IPooledObject {
    DESCRIBED_CLASS(HealthBarController, Component)

public:
    // The bar keeps its present distance from `follows`.
    void Initialize(TroopHealthController* health, bool destroyOnComplete, bool enabledByDefault,
                    Ref<SceneObject> follows);
    void SetVisible(bool isVisible) { _canvas->SetActive(isVisible); }
    void SetPositionOffset(Vec3 additional);
    void RefreshHealthImageColor(bool isAlly);
    void StartHealAnimation();
    Ref<SceneObject> StatusAnchor() const { return _statusAnchor; }

    void OnObjectSpawn() override { SetVisible(false); }
    void Update() override;
    void LateUpdate() override;
    void OnDisabled() override;

private:
    void OnHealthChanged(TroopHealthController& health, double value);
    void OnMaxHealthChanged(TroopHealthController& health, double value);
    void OnShieldingChanged(TroopHealthController& health, double value);
    void OnKilled(TroopHealthController& health);
    void Appear();
    void Refresh(bool instantly);
    float HealStep(float seconds);
    void KeepInView();
    void FadeInPeace(float seconds);
    void ShowNumber(const std::string& number);

    Ref<SceneObject> _canvas;
    Ref<SpriteRenderer> _healthImage, _shieldingImage, _damageImage, _healingImage;
    Color _alliedHealthColor{0.65f, 0.95f, 0.23f, 1};  // brighter than grass
    Color _enemyHealthColor{0.98f, 0.38f, 0.35f, 1};
    Ref<WorldText> _displayHealth;
    Ref<SceneObject> _statusAnchor;
    bool _animateHeal = true;
    bool _staysInView = false;  // even while its unit reaches beyond the upper edge, or below the counters
    float _healAnimationDuration = 0.5f;
    Easing _healAnimationEase = Ease::OutQuad;

    Ref<TroopHealthController> _healthController;
    Ref<SceneObject> _offsetTransform;
    Vec3 _offset, _baseOffset;
    bool _enabledByDefault = false, _destroyOnComplete = false;
    double _health = 0, _maxHealth = 0, _shielding = 0;
    float _healthPercent01 = 1, _shieldingPercent01 = 0;
    float _healthDisplayValue = 1, _damageDisplayValue = 1;
    float _healthImageDelay = 0, _damageImageDelay = 0;
    bool _isHealAnimating = false;
    float _healAnimationFrom = 0, _healAnimationElapsed = 0;
    float _lowered = 0;                // so much, to be seen below what lies over the battlefield
    float _peace = 0, _shownPart = 1;  // seconds since its last change, and how much of it is left since then
    struct Part {
        Ref<SpriteRenderer> Picture;
        float Alpha;
    };
    std::vector<Part> _parts;
};

}  // namespace ombrik
