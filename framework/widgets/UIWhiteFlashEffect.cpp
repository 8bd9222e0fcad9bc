/*
 * Flashes an image by animating one float property of its material up and down again. OnCreated
 * has to fetch the material first; until then a trigger does nothing.
 */
#include "framework/widgets/UIWhiteFlashEffect.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(UIWhiteFlashEffect, (targetGraphic, Optional), flashDuration, shaderProperty, TriggerWhiteFlash)

void UIWhiteFlashEffect::OnCreated() {
    if (!targetGraphic) return Log::Error("Missing material on targetGraphic.");
    runtimeMaterial = targetGraphic->OwnMaterial();
}

void UIWhiteFlashEffect::TriggerWhiteFlash() {
    if (!runtimeMaterial) return;
    // Otherwise two flashes would write the same property in turn.
    currentTween.Kill();
    const auto show = [this](float amount) { runtimeMaterial->Properties.SetFloat(shaderProperty, amount); };
    show(0);
    constexpr float brightest = 0.8f;
    TweenSequence flash;
    // With a duration of 0.3, rising and fading take 0.15 seconds each.
    flash.Append(Tween::Value(0.f, brightest, flashDuration * 0.5f, show));
    flash.Append(Tween::Value(brightest, 0.f, flashDuration * 0.5f, show));
    flash.BindTo(this);
    currentTween = flash;
}

}  // namespace ombrik
