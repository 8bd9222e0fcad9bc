#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CanvasGroup;

// For a button or a view that appears where something else was just pressed: it ignores presses in its first moment,
// because they aren't meant for it. Popups of the PopupSystem do so by themselves.
//
//     "use": "ui/Button", "LatePress": {}
class LatePress : public Component {
    DESCRIBED_CLASS(LatePress, Component)

public:
    static constexpr float Moment = 0.7f;  // in seconds, for all that comes without being asked for

    void OnCreated() override;
    void OnEnabled() override;

private:
    Ref<CanvasGroup> _group;
    float _seconds = Moment;
    Tween _waiting;
};

}  // namespace ombrik
