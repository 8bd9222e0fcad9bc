#pragma once

#include <functional>

#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Tells the player to follow the finger first, for a moment and near the place that he has touched in vain.
class TutorialReminder : public Component {
    DESCRIBED_CLASS(TutorialReminder, Component)

public:
    // Of the places near the touch, it takes the one that costs least to cover.
    void Show(Vec2 touch, const std::function<float(const Rect&)>& cost);
    void Hide();

private:
    Ref<SceneObject> _bubble;
    float _seconds = 2;
    Tween _end;
};

}  // namespace ombrik
