/*
 * Fades sprites and their texts in proportion to the alpha they began with. FadeGroup hands the
 * call to the parts it finds, and each part runs its own tween, which writes through SetAlpha.
 */
#include "common/components/FadeGroup.h"

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SpriteRendererFadeComponent, _spriteRenderer, (_text, Optional), (_particleSystem, Optional))
DESCRIBE(FadeGroup)

float SpriteRendererFadeComponent::InitialAlpha() {
    // Kept from the first call on, as a later reading could catch a half faded value. An original
    // 0.8 makes Fade(0.5) aim at 0.4, and Fade(1) at 0.8 again.
    if (!_initialAlpha) _initialAlpha = _text ? _text->Alpha() : _spriteRenderer->Alpha();
    return *_initialAlpha;
}

void SpriteRendererFadeComponent::Fade(float alpha, float duration) {
    const float target = InitialAlpha() * Clamp01(alpha);
    // The old tween has to go first, or two of them would write the same alpha.
    _fade.Kill();
    if (duration > 0) {
        _fade = Tween::Value(_spriteRenderer->Alpha(), target, duration,
                             [this](float value) { SetAlpha(value); });
        _fade.BindTo(this);
    } else {
        SetAlpha(target);
    }
    if (_particleSystem) _particleSystem->SetActive(alpha > 0);
}

void SpriteRendererFadeComponent::SetAlpha(float alpha) {
    _spriteRenderer->SetAlpha(alpha);
    if (_text) _text->SetAlpha(alpha);
}

void FadeGroup::Fade(float alpha, float duration) {
    for (const auto& part : Owner()->GetComponentsInChildren<SpriteRendererFadeComponent>(true)) {
        part->Fade(alpha, duration);
    }
}

}  // namespace ombrik
