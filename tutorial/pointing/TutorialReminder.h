#pragma once

#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Tells the player to follow the finger first, for a moment and above the place that he has touched in vain.
class TutorialReminder : public Component {
    DESCRIBED_CLASS(TutorialReminder, Component)

public:
    void Show(Vec2 touch);
    void Hide();

private:
    Ref<SceneObject> _bubble;
    float _seconds = 2;
    Tween _end;
};

}  // namespace ombrik
