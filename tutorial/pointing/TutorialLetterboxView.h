#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class RectTransform;

// Two dark bars, as in a film.
class TutorialLetterboxView : public Component {
    DESCRIBED_CLASS(TutorialLetterboxView, Component)

public:
    bool IsVisible() const;
    // Moves the bars until each covers `barFraction` of the view's height.
    Tween SetVisible(bool isVisible, float barFraction, float slideSeconds);
    void HideImmediate();

private:
    float BarFraction() const { return _barFraction; }
    void SetBarFraction(float fraction);

    Ref<SceneObject> _root;
    Ref<RectTransform> _topBar, _bottomBar;
    float _barFraction = 0;
    Tween _slide;
};

}  // namespace ombrik
