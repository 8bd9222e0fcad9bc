/*
 * Drives a gear's size by two routes: tweens on the scaler root for short effects, and a step in
 * each tick towards the resting or held size. The tick leaves the size alone while _scaleEffect is
 * active or _isMergeHighlighted is set, so an effect must announce itself through one of them. New
 * effects first stop those that run, and end at _targetScale. The grey follows the gear's target
 * in the same tick, while the production text has a tween and a rest scale of its own.
 */
#include "board/modules/GearVisualModule.h"

#include <cmath>

#include "board/gear/GearController.h"
#include "board/grid/Angles.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeSettings.h"
#include "common/components/FadeGroup.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

namespace {

constexpr float LEGENDARY_SCALE_UP_MULTIPLIER = 1.35f, LEGENDARY_SCALE_UP_DURATION = 0.1667f,
                LEGENDARY_SCALE_DOWN_DURATION = 0.3333f;
constexpr float TEXT_PULSE_SCALE = 1.2f, TEXT_PULSE_DURATION = 0.6f, TEXT_REST_SCALE_DURATION = 0.25f;
// Half the distance between two pegs: a gear's teeth reach beyond it, but there its neighbour begins.
constexpr float TouchRadius = 0.7f;
// TakeRow knows a raised gear by this number, so it must differ from the order of every row.
constexpr int RaisedOrder = 100;

void SetScale(const Ref<SceneObject>& object, float scale) { object->SetLocalScale({scale, scale, scale}); }

}  // namespace

Ref<SpriteRenderer> GearVisualModule::GearSpriteRenderer() const {
    return Gear.baseReferenceContainer->GearSpriteRenderer;
}

void GearVisualModule::SetTargetScale(float scale) {
    _targetScale = scale;
    // The touch area grows with the gear: a scale of 1.2 gives a radius of 0.84.
    if (const auto area = Gear.Owner()->GetComponent<CircleCollider>()) area->SetRadius(TouchRadius * scale);
}

// Size

void GearVisualModule::StopScaleEffects() {
    // Kills by object and not through _scaleEffect, because the tween that enlarges a merge
    // highlight isn't stored there.
    Tween::KillAll(Gear.baseReferenceContainer->ScalerRoot);
    _scaleEffect = {};
}

void GearVisualModule::CompleteScaleEffects() const {
    Tween::CompleteAll(Gear.baseReferenceContainer->ScalerRoot);
}

void GearVisualModule::PlayConnectPop(float scaleUpMultiplier, float scaleUpDuration,
                                      float scaleDownDuration) {
    StopScaleEffects();
    const auto& root = Gear.baseReferenceContainer->ScalerRoot;
    TweenSequence pop;
    // Both steps start from _targetScale and not from the present size, so a pop that interrupts
    // another still ends at rest: with a target of 0.8 and a multiplier of 1.5 it goes to 1.2 and
    // back to 0.8.
    pop.Append(Tween::Scale(root, _targetScale * scaleUpMultiplier, scaleUpDuration).SetEase(Ease::Linear))
        .Append(Tween::Scale(root, _targetScale, scaleDownDuration).SetEase(Ease::Linear));
    _scaleEffect = pop;
}

void GearVisualModule::DoLegendaryScaleEffect() {
    StopScaleEffects();
    const auto& root = Gear.baseReferenceContainer->ScalerRoot;
    TweenSequence effect;
    effect
        .Append(Tween::Scale(root, _targetScale * LEGENDARY_SCALE_UP_MULTIPLIER, LEGENDARY_SCALE_UP_DURATION)
                    .SetEase(Ease::OutExpo))
        .Append(Tween::Scale(root, _targetScale, LEGENDARY_SCALE_DOWN_DURATION).SetEase(Ease::InExpo));
    Gear.LockModule().AddLock(this, LockType::CompleteFreeze, false, false);
    // Called on a kill as well as on completion, since an effect cut short must also lower the
    // gear and take off the lock. Only a completed one shakes the camera.
    const auto end = [this] {
        SetRaised(false);
        Gear.LockModule().RemoveLock(this);
    };
    // Raised again on each update, so a SetRaised(false) from elsewhere doesn't last during the
    // effect.
    effect.OnUpdate([this] { SetRaised(true); })
        .OnKill(end)
        .OnComplete([end] {
            if (const auto camera = Camera::Main()) camera->Shake(0.08f, 0.25f);
            end();
        })
        .BindTo(&Gear);
    _scaleEffect = effect;
}

float GearVisualModule::ScaleOnBoard() {
    const auto board = GearGridController::Instance();
    return board ? board->Scale() : 1;
}

void GearVisualModule::DoScale() {
    // The flag is needed beside the tween: a highlighted gear keeps its larger size after the
    // tween has ended, and would otherwise shrink back at once.
    if (_scaleEffect.IsActive() || _isMergeHighlighted) return;
    const GearPlacementModule& placement = Gear.PlacementModule();
    float target = _targetScale;
    // A held gear is larger than those on the board, and larger still where it can't go: with a
    // board scale of 0.8 it is 0.96, or 1.04 on an error.
    if (placement.Selected())
        target = ScaleOnBoard() * (placement.LastResult() == PlacementResult::Error ? 1.3f : 1.2f);
    const auto& root = Gear.baseReferenceContainer->ScalerRoot;
    const float scale = root->LocalScale().X;
    if (scale == target) return;
    // Covers a share of the remaining way, 8 times the frame's seconds. At 0.025 seconds that is a
    // fifth, so 1 becomes 1.04 on the way to 1.2. The clamp keeps a long frame from overshooting.
    const float next = scale + (target - scale) * Clamp01(8 * Clock::DeltaTime());
    // Steps that only shrink would hardly ever arrive; the snap lets the comparison above end the
    // work.
    SetScale(root, std::abs(target - next) < 0.001f ? target : next);
}

// Colour

void GearVisualModule::Tick() {
    DoScale();
    ShowGrayscale();
}

void GearVisualModule::ShowGrayscale() {
    const float target = Gear.CurrentPeg() ? Gear.targetGrayscale : 0;
    // Spinners keep their colour whatever the target says.
    if (_currentGrayscale == target || Gear.As<GearSpinnerController>()) return;
    // On the board the full change takes a quarter of a second; off the board the colour is back
    // at once.
    _currentGrayscale =
        Gear.CurrentPeg() ? MoveTowards(_currentGrayscale, target, 4 * Clock::DeltaTime()) : 0;
    const auto renderer = GearSpriteRenderer();
    // Starts from the present properties, so that others set on this renderer are kept.
    MaterialProperties properties = renderer->Properties();
    properties.SetFloat("_GreyscaleBlend", Clamp01(_currentGrayscale));
    renderer->SetProperties(std::move(properties));
}

void GearVisualModule::Fade(float alpha, float duration) const {
    if (const auto& group = Gear.baseReferenceContainer->FadeGroup) group->Fade(alpha, duration);
}

// Short movements

void GearVisualModule::Shake() const {
    if (const auto& anim = Gear.baseReferenceContainer->Anim) anim->SetTrigger("Shake");
}

void GearVisualModule::TriggerBoop(float delay) const {
    const auto& anim = Gear.baseReferenceContainer->Anim;
    if (anim) Tween::DelayedCall(delay, [anim] { anim->SetTrigger("Boop"); }).BindTo(anim);
}

void GearVisualModule::SetRaised(bool isRaised) const {
    const auto& group = Gear.baseReferenceContainer->AssociatedGroup;
    // Rows are sorted by their negative Y: a gear in row 3 gets -3 and lies beneath one in row 2
    // with -2. Without a peg it gets 0.
    if (group)
        group->SetSortingOrder(isRaised ? RaisedOrder : Gear.CurrentPeg() ? -Gear.CurrentPeg()->Cell.Y : 0);
}

void GearVisualModule::TakeRow() const {
    const auto& group = Gear.baseReferenceContainer->AssociatedGroup;
    if (group && group->SortingOrder() != RaisedOrder) SetRaised(false);
}

void GearVisualModule::SetLowProductionGlow(bool active) const {
    SetShown(Gear.baseReferenceContainer->LowProductionGlowVFX, active);
}
void GearVisualModule::SetSoloConnectedGlow(bool active) const {
    SetShown(Gear.baseReferenceContainer->SoloConnectedGlowVFX, active);
}
void GearVisualModule::SetSpinnerFeedingGlow(bool active) const {
    SetShown(Gear.baseReferenceContainer->SpinnerFeedingGlowVFX, active);
}
void GearVisualModule::SetChainLinkGlow(bool active) const {
    SetShown(Gear.baseReferenceContainer->ChainLinkGlowVFX, active);
}
void GearVisualModule::SetSuperUnitAura(bool active) const {
    SetShown(Gear.baseReferenceContainer->SuperUnitAuraVfx, active);
}

void GearVisualModule::SetMergeHighlight(bool status) {
    SetShown(Gear.baseReferenceContainer->MergeHighlightVFX, status);
    const auto& root = Gear.baseReferenceContainer->ScalerRoot;
    // For a selected gear only the glow changes; its size and the flag stay as they are.
    if (!root || Gear.PlacementModule().Selected()) return;
    StopScaleEffects();
    _isMergeHighlighted = status;
    const GearMergeSettings& settings = GearMergeSettings::Of(Gear);
    if (status) {
        Tween::Scale(root, _targetScale * settings.HighlightScale, settings.HighlightScaleInDuration)
            .SetEase(Ease::OutBack);
    } else {
        // Stored, unlike the tween above, because the flag is already false and DoScale would
        // otherwise change the size at the same time.
        _scaleEffect = Tween::Scale(root, _targetScale, settings.HighlightScaleOutDuration);
        _scaleEffect.SetEase(Ease::InSine);
    }
}

void GearVisualModule::SetMergeActiveTarget(bool status) const {
    SetShown(Gear.baseReferenceContainer->MergeActiveTargetVFX, status);
    // A gear that stops being the target gets its plain highlight back, so
    // SetMergeHighlight(false) must come after this call to turn off both.
    SetShown(Gear.baseReferenceContainer->MergeHighlightVFX, !status);
}

// Falling off the board

void GearVisualModule::BreakThis() {
    Gear.LockModule().ClearAllLocks();
    Gear.SetCurrentGearHolder(nullptr);
    const auto object = Gear.Owner();
    if (const auto area = object->GetComponent<Collider>()) area->SetEnabled(false);
    SetRaised(true);
    auto body = object->GetComponent<Rigidbody>();
    if (!body) body = object->AddComponent<Rigidbody>();
    body->Kind = BodyKind::Dynamic;
    body->LayerMask = 0;
    // Y is 1 before normalizing, so the push goes at most 45 degrees to either side. The spin
    // follows the side: a random -1 gives X = -0.71 and an angular impulse of about -14.
    const Vec2 direction = Vec2{Random::Looks().Float(-1.0f, 1.0f), 1}.Normalized();
    body->AddImpulse(direction * 12);
    body->AddAngularImpulse(direction.X * 20);
    // The object stays for 5 seconds to be seen falling, while the gear itself is disabled at
    // once.
    Destroy(object, 5);
    Gear.SetEnabled(false);
}

// The production's number

void GearVisualModule::SetProductionTextColor(const Ref<WorldText>& text, Color color) const {
    text->SetColor(color);
}

void GearVisualModule::SetLowProductionTextPulse(const Ref<SceneObject>& displayRoot, bool active) {
    KillProductionTextScaleTween();
    // Noted even for a hidden text, because SetProductionTextRestScale reads it.
    _isLowProductionTextPulsing = active;
    if (!displayRoot->IsActiveInHierarchy()) return;
    if (active) {
        // The endless swing runs between its starting scale and 1.2, so it must begin at a known
        // one.
        SetScale(displayRoot, 1);
        _productionTextScale = Tween::Scale(displayRoot, TEXT_PULSE_SCALE, TEXT_PULSE_DURATION);
        _productionTextScale.SetEase(Ease::InOutSine).SetLoops(-1, LoopType::Yoyo);
    } else {
        _productionTextScale = Tween::Scale(displayRoot, _productionTextRestScale, 0.3f);
        _productionTextScale.SetEase(Ease::OutSine);
    }
}

void GearVisualModule::SetProductionTextRestScale(const Ref<SceneObject>& displayRoot, float restScale) {
    // The tolerance is relative, and keeps repeated calls with the same scale from restarting the
    // tween.
    if (std::abs(restScale - _productionTextRestScale) <= 1e-6f * std::abs(restScale)) return;
    _productionTextRestScale = restScale;
    // The pulse goes on undisturbed; the new rest scale is used when it is switched off.
    if (_isLowProductionTextPulsing) return;
    KillProductionTextScaleTween();
    if (displayRoot->IsActiveInHierarchy()) {
        _productionTextScale = Tween::Scale(displayRoot, restScale, TEXT_REST_SCALE_DURATION);
        _productionTextScale.SetEase(Ease::OutBack);
    } else {
        SetScale(displayRoot, restScale);
    }
}

}  // namespace ombrik
