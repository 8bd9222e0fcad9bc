#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;

// A hint that a button shows for a moment.
class MiniPopup : public Component {
    DESCRIBED_CLASS(MiniPopup, Component)

public:
    void ShowTooltip();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<Button> _tooltipButton;  // may be null
    Ref<SceneObject> _tooltipRoot;
    float _tooltipDuration = 1;
    Tween _tooltipTween;
};

}  // namespace ombrik
