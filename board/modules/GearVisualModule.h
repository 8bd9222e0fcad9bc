#pragma once

#include "board/gear/AGearModule.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class SceneObject;
class SpriteRenderer;
class WorldText;

// How a gear looks: its size, its grey when it isn't connected, its glows, and what it does when something happens to it.
class GearVisualModule : public AGearModule, public IModuleUpdate {
public:
    explicit GearVisualModule(GearController& gear) : AGearModule(gear) {}

    Ref<SpriteRenderer> GearSpriteRenderer() const;
    float TargetScale() const { return _targetScale; }  // when nothing happens to it
    void SetTargetScale(float scale);
    static float ScaleOnBoard();  // of the gears on the board and in the player's hand

    // Sets a tween that changes its size. While it runs nothing else changes the size.
    void SetScaleEffect(Tween effect) { _scaleEffect = std::move(effect); }
    const Tween& ScaleEffect() const { return _scaleEffect; }
    void StopScaleEffects();
    void CompleteScaleEffects() const;
    void PlayConnectPop(float scaleUpMultiplier, float scaleUpDuration, float scaleDownDuration);
    // A rare gear lands with weight, and can't be moved meanwhile.
    void DoLegendaryScaleEffect();

    void Shake() const;  // shows that it can't be picked up
    void TriggerBoop(float delay) const;
    void Fade(float alpha, float duration) const;
    void SetRaised(bool isRaised) const;  // above all other gears
    // Gears that aren't raised lie above those of the next row, whose teeth would hide the numbers on their rims.
    void TakeRow() const;
    // It falls off the board and is destroyed.
    virtual void BreakThis();

    void SetLowProductionGlow(bool active) const;
    void SetSoloConnectedGlow(bool active) const;
    void SetSpinnerFeedingGlow(bool active) const;
    void SetChainLinkGlow(bool active) const;
    void SetSuperUnitAura(bool active) const;
    // Light up gears with which the one in the player's hand could merge, and the one with which it would.
    void SetMergeHighlight(bool status);
    void SetMergeActiveTarget(bool status) const;

    // Colours the text that shows its production.
    void SetProductionTextColor(const Ref<WorldText>& text, Color color) const;
    void SetLowProductionTextPulse(const Ref<SceneObject>& displayRoot, bool active);
    void SetProductionTextRestScale(const Ref<SceneObject>& displayRoot, float restScale);
    void KillProductionTextScaleTween() const { _productionTextScale.Kill(); }

    void Tick() override;

private:
    void DoScale();
    void ShowGrayscale();

    float _targetScale = 1;
    float _currentGrayscale = 0;
    Tween _scaleEffect;
    bool _isMergeHighlighted = false;
    Tween _productionTextScale;
    float _productionTextRestScale = 1;
    bool _isLowProductionTextPulsing = false;
};

}  // namespace ombrik
