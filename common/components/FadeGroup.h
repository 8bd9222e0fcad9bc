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
    // To a part of the alpha that it had at first, 0 to 1. At once when there is no duration.
    void Fade(float alpha, float duration);

    void OnFirstFrame() override { InitialAlpha(); }

private:
    float InitialAlpha();
    void SetAlpha(float alpha);

    Ref<SpriteRenderer> _spriteRenderer;
    Ref<WorldText> _text;
    Ref<SceneObject> _particleSystem;  // is there while anything is to be seen
    std::optional<float> _initialAlpha;
    Tween _fade;
};

// Fades all of these that are below its object.
class FadeGroup : public Component {
    DESCRIBED_CLASS(FadeGroup, Component)

public:
    void Fade(float alpha, float duration);
};

}  // namespace ombrik
