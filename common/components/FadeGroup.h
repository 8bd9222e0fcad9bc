#pragma once

#include <optional>

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class SpriteRenderer;
class WorldText;

// Fades a sprite, with the text and the particles that belong to it.
class SpriteRendererFadeComponent : public Component {
    DESCRIBED_CLASS(SpriteRendererFadeComponent, Component)

public:
    // Fades to `alpha` times the original alpha, from 0 to 1. Without a duration at once.
    void Fade(float alpha, float duration);

    void OnFirstFrame() override { InitialAlpha(); }

private:
    float InitialAlpha();
    void SetAlpha(float alpha);

    Ref<SpriteRenderer> _spriteRenderer;
    Ref<WorldText> _text;
    Ref<SceneObject> _particleSystem;  // active while anything can be seen
    std::optional<float> _initialAlpha;
    Tween _fade;
};

// Fades all SpriteRendererFadeComponents below its object.
class FadeGroup : public Component {
    DESCRIBED_CLASS(FadeGroup, Component)

public:
    void Fade(float alpha, float duration);
};

}  // namespace ombrik
