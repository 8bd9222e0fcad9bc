#pragma once

#include <functional>

#include "platform/motion/Ease.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AudioSource;
class ShadowProjector;
class Sprite;
class SpriteRenderer;

// What a beaten mini-boss or structure leaves behind. It jumps in front of the troops, and opens by a tap or by itself.
class MiniBossCollectableHead : public Component {
    DESCRIBED_CLASS(MiniBossCollectableHead, Component)

public:
    // Without `display` it keeps its own picture. `onPopupOpen` is called when the popup with the rewards is open.
    void Initialize(const Ref<Sprite>& display, bool isChest, std::function<void()> onPopupOpen);
    void CollectThis();

    void Update() override;

private:
    void Jump();
    void Land();

    Ref<ShadowProjector> _shadowProjector;
    Ref<SpriteRenderer> _displaySprite;
    Ref<SceneObject> _shineObject;
    float _delayBeforeAutoCollect = 3;
    Ref<AudioSource> _landingSource;
    Easing _motionCurve = Ease::Linear;
    float _jumpHeight = 1;
    float _jumpDuration = 0.8f;
    float _tapRange = 1.5f;

    Tween _jump;
    bool _isCollected = false;
    bool _isChest = false;
    std::function<void()> _onPopupOpenCallback;
};

}  // namespace ombrik
