/*
 * Draws a unit's health as sprites whose widths stand for health, recent loss, healing and
 * shielding. Initialize subscribes to the health controller; its events set target shares and
 * delays, and Update moves the displayed values towards them through Refresh while the canvas is
 * active. LateUpdate then places the bar, after the movement of the frame. OnDisabled ends the
 * subscriptions and forgets the controller, so a bar needs Initialize again before it can follow
 * another unit.
 */
#include "battlefield/stage/HealthBarController.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/stage/FieldCover.h"
#include "battlefield/units/TroopController.h"
#include "common/utility/NumberConverter.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"

namespace ombrik {

DESCRIBE(GameplayConfig, ShowHealthBarText)

Ref<GameplayConfig> GameplayConfig::GetConfig() { return GetRemoteConfiguration<GameplayConfig>(); }

DESCRIBE(HealthBarController, _canvas, _healthImage, _shieldingImage, _damageImage, _healingImage,
         _alliedHealthColor, _enemyHealthColor, (_displayHealth, Optional), (_statusAnchor, Optional),
         _animateHeal, _staysInView, _healAnimationDuration, _healAnimationEase)

namespace {

constexpr float TrailDelay = 0.5f;  // seconds before lost health vanishes from the bar
// A bar left alone is gone after 1.35 seconds.
constexpr float PeaceBeforeFading = 1, FadeSeconds = 0.35f;

// Sets the width of a part, whose left end stays in place.
void Fill(const Ref<SpriteRenderer>& part, float amount) {
    Vec3 scale = part->Owner()->LocalScale();
    if (scale.X == amount) return;
    scale.X = amount;
    part->Owner()->SetLocalScale(scale);
}

}  // namespace

void HealthBarController::Initialize(TroopHealthController* health, bool destroyOnComplete,
                                     bool enabledByDefault, Ref<SceneObject> follows) {
    SetVisible(enabledByDefault);
    // The alphas are recorded just once: a reused bar may be partly faded, and its present alpha
    // would then count as the full one.
    if (_parts.empty()) {
        for (const auto& picture : _canvas->GetComponentsInChildren<SpriteRenderer>(true))
            _parts.push_back({picture, picture->Alpha()});
    }
    _healthController = health;
    _destroyOnComplete = destroyOnComplete;
    _enabledByDefault = enabledByDefault;
    _offsetTransform = follows;
    const auto troop = health->Owner()->GetComponent<ITeamAffiliated>();
    RefreshHealthImageColor(troop && troop->IsAlly());
    // A world distance if something is followed, otherwise a local position; LateUpdate and
    // KeepInView apply it accordingly.
    _baseOffset = follows ? Owner()->Position() - follows->Position() : Owner()->LocalPosition();
    _offset = _baseOffset;
    health->OnHealthChanged.Add(this, &HealthBarController::OnHealthChanged);
    health->OnMaxHealthChanged.Add(this, &HealthBarController::OnMaxHealthChanged);
    health->OnShieldingChanged.Add(this, &HealthBarController::OnShieldingChanged);
    health->OnKilled.Add(this, &HealthBarController::OnKilled);
    // Rounded up, so that a unit with 0.2 health left counts as 1 and not as 0. OnHealthChanged
    // rounds alike and ignores changes within the same whole number.
    _health = std::ceil(health->Health());
    _maxHealth = health->MaxHealth();
    _healthPercent01 = static_cast<float>(_health / _maxHealth);
    Refresh(true);
    ShowNumber(NumberConverter::ReturnIdleMoneyString(_health, 2, {}, true));
}

void HealthBarController::RefreshHealthImageColor(bool isAlly) {
    _healthImage->SetColor(isAlly ? _alliedHealthColor : _enemyHealthColor);
}

void HealthBarController::SetPositionOffset(Vec3 additional) {
    _offset = _baseOffset + additional;
    Owner()->SetLocalPosition(_offset);
}

// Continues with the present values, since a hidden bar isn't animated.
void HealthBarController::Appear() {
    if (_canvas->IsActive()) return;
    // Otherwise the next Update would go on with the old heal and overwrite the values set here.
    _isHealAnimating = false;
    Refresh(true);
    SetVisible(true);
}

void HealthBarController::OnHealthChanged(TroopHealthController&, double value) {
    value = std::ceil(value);
    if (value == _health) return;
    _peace = 0;
    _damageImageDelay = TrailDelay;
    if (value < _health) {
        _healthImageDelay = 0;
        _isHealAnimating = false;
        // This has to come before _healthPercent01 changes. A hidden bar that falls from 100 to 70
        // of 100 appears full, then the health part drops to 0.7 and the damage part lingers at 1
        // for its delay.
        if (value != _maxHealth) Appear();
    } else {
        _healthImageDelay = TrailDelay;
        if (_animateHeal) StartHealAnimation();
        if (_healthPercent01 >= 1) {
            _damageDisplayValue = 1;
            _damageImageDelay = 0;
        }
    }
    _health = value;
    ShowNumber(NumberToText(_health));
    _healthPercent01 = static_cast<float>(_health / _maxHealth);
    // During a heal HealStep widens this part; in other cases it takes the new width at once,
    // ahead of the delayed health part.
    if (!_isHealAnimating) Fill(_healingImage, _healthPercent01);
    if (_healthPercent01 >= 1 && !_enabledByDefault) SetVisible(false);
}

void HealthBarController::OnMaxHealthChanged(TroopHealthController&, double value) {
    _maxHealth = value;
    _healthPercent01 = static_cast<float>(_health / _maxHealth);
}

void HealthBarController::OnShieldingChanged(TroopHealthController&, double value) {
    value = std::ceil(value);
    if (value == _shielding) return;
    _peace = 0;
    _damageImageDelay = TrailDelay;
    _shielding = value;
    Appear();
    // A share of maximum health: a shield of 150 on 100 health gives 1.5, of which Refresh draws
    // 1.
    _shieldingPercent01 = static_cast<float>(_shielding / _maxHealth);
}

void HealthBarController::OnKilled(TroopHealthController&) {
    if (_destroyOnComplete)
        Destroy(Owner());
    else
        Owner()->SetActive(false);
}

void HealthBarController::OnDisabled() {
    // The controller is null after the first call, so a repeated one has nothing to remove.
    if (!_healthController) return;
    _healthController->OnHealthChanged.Remove(this, &HealthBarController::OnHealthChanged);
    _healthController->OnMaxHealthChanged.Remove(this, &HealthBarController::OnMaxHealthChanged);
    _healthController->OnShieldingChanged.Remove(this, &HealthBarController::OnShieldingChanged);
    _healthController->OnKilled.Remove(this, &HealthBarController::OnKilled);
    _healthController = nullptr;
}

void HealthBarController::ShowNumber(const std::string& number) {
    if (!_displayHealth) return;
    _displayHealth->SetText(number);
    // Reads _health, so callers must store the new value before they show its text.
    _displayHealth->Owner()->SetActive(_health > 0 &&
                                       GetRemoteConfiguration<GameplayConfig>()->ShowHealthBarText);
}

void HealthBarController::StartHealAnimation() {
    _isHealAnimating = true;
    // Starts from the width now on display, so a second heal during the first continues without a
    // jump.
    _healAnimationFrom = _healthDisplayValue;
    _healAnimationElapsed = 0;
}

float HealthBarController::HealStep(float seconds) {
    _healAnimationElapsed += seconds;
    const float time = Clamp01(_healAnimationElapsed / _healAnimationDuration);
    // The target is read anew in each step, so a change during the heal is taken in. From 0.4 to
    // 0.8 with the default ease, half the duration gives 0.4 + 0.75 * 0.4 = 0.7.
    const float value = Lerp(_healAnimationFrom, _healthPercent01, _healAnimationEase.Evaluate(time));
    Fill(_healingImage, value);
    _isHealAnimating = time < 1;
    return value;
}

void HealthBarController::Refresh(bool instantly) {
    const auto seconds = static_cast<float>(Clock::DeltaTime());
    // Kept in a local because HealStep clears _isHealAnimating in its last step, and the damage
    // part below must still follow the heal in that frame.
    const bool heals = _isHealAnimating && !instantly;
    if (heals)
        _healthDisplayValue = HealStep(seconds);
    else if (_healthImageDelay > 0 && !instantly)
        _healthImageDelay -= seconds;
    else
        _healthDisplayValue = _healthPercent01;

    // While healing, the trail moves with the health part. Otherwise it waits for its delay and
    // then closes a part of the gap each frame, for example a fifth at 0.05 seconds.
    if (heals)
        _damageDisplayValue = _healthDisplayValue;
    else if (_damageImageDelay > 0 && !instantly)
        _damageImageDelay -= seconds;
    else
        _damageDisplayValue =
            Lerp(_damageDisplayValue, _healthPercent01, instantly ? 1 : Clamp01(seconds * 4));

    Fill(_healthImage, _healthDisplayValue);
    Fill(_damageImage, _damageDisplayValue);
    Fill(_shieldingImage, std::min(_shieldingPercent01, 1.0f));
}

void HealthBarController::Update() {
    if (!_canvas->IsActive()) return;
    Refresh(false);
    if (!_enabledByDefault && !_staysInView) FadeInPeace(static_cast<float>(Clock::DeltaTime()));
}

void HealthBarController::FadeInPeace(float seconds) {
    _peace += seconds;
    // At a _peace of 1.175 this is 1 - 0.175 / 0.35 = 0.5. An event that sets _peace to 0 brings
    // back the full alpha with the next Update.
    const float part = 1 - Clamp01((_peace - PeaceBeforeFading) / FadeSeconds);
    if (part == _shownPart) return;
    _shownPart = part;
    // Multiplying the recorded alpha keeps translucent pictures in proportion to the others.
    for (const Part& shown : _parts) shown.Picture->SetAlpha(shown.Alpha * part);
}

// Keeps the bar upright when its unit turns.
void HealthBarController::LateUpdate() {
    if (_offsetTransform) Owner()->SetPosition(_offsetTransform->Position() + _offset);
    if (Owner()->Rotation() != Quaternion{}) Owner()->SetRotation({});
    if (_staysInView) KeepInView();
}

void HealthBarController::KeepInView() {
    constexpr float margin = 0.3f;
    // LateUpdate resets the place only if something is followed. Without this line the bar would
    // sink further each frame, since _lowered would be taken off an already lowered position.
    if (!_offsetTransform) Owner()->SetLocalPosition(_offset);
    const auto stage = CameraManager2D::Instance();  // in a run the main camera shows the board
    const auto camera = stage ? stage->Cam() : Camera::Main();
    if (!camera || !_healthController) return;
    const Rect seen = camera->Bounds();
    Vec3 place = Owner()->Position();
    const float lowered = -camera->GroundShift(_healthController->Owner()->Position().Y);
    // The camera draws the unit lower by `lowered`, so the limit rises by as much: with the upper
    // edge at 10 and 1 lowered, it is 10 - 0.3 + 1 = 10.7.
    place.Y = std::min(place.Y, seen.Y + seen.Height - margin + lowered);
    Owner()->SetPosition(place);
    if (!_canvas->IsActive() || _parts.empty()) return;

    // It begins to go down a little before it would slide below a counter.
    constexpr float ahead = 0.4f, speed = 6;
    const Vec2 drawn = Vec2::Of(CrowdView::AsideOf(*_healthController->Owner())) - Vec2{0, lowered};
    // Measured after the bar was put back to its place without _lowered, so that the goal is the
    // whole way down and not just what is left of it.
    const Rect bar = _parts.front().Picture->Bounds();
    const auto onScreen = [&](Vec2 corner) {
        return Vec2::Of(camera->WorldToScreen({corner.X + drawn.X, corner.Y + drawn.Y, 0}));
    };
    const Vec2 low = onScreen(bar.Min() - Vec2{ahead, 0}), high = onScreen(bar.Max() + Vec2{ahead, 0});
    const float unit = (high.Y - low.Y) / bar.Height;
    // Turns a distance on the screen into world units: if a bar 0.2 high covers 20 on the screen,
    // a way of 50 becomes 0.5. A bar without extent on the screen gets no shift.
    const float goal = unit > 0 ? FieldCover::WayBelow(Rect::Between(low, high)) / unit : 0;
    const float step = speed * static_cast<float>(Clock::DeltaTime());
    // Moves towards the goal in either direction by at most 6 units a second, which is 0.12 in a
    // frame of 0.02 seconds.
    _lowered += std::clamp(goal - _lowered, -step, step);
    Owner()->SetPosition(place - Vec3{0, _lowered, 0});
}

}  // namespace ombrik
