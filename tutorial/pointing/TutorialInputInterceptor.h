#pragma once

#include <functional>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class RectTransform;

// Lets one button be pressed while the tutorial's layer keeps everything else from being touched. Whatever else lies over the
// button, such as a popup, still counts.
class TutorialInputInterceptor : public Component {
    DESCRIBED_CLASS(TutorialInputInterceptor, Component)

public:
    // The next touch on the button clicks it.
    void SetTarget(Ref<Button> button);
    // The next touch on the button does this in place of the click.
    void SetInterceptTarget(Ref<Button> button, std::function<void()> action);
    void ClearTarget() { _currentTarget = nullptr; }  // an action stays
    void ClearInterceptAction() { _interceptAction = nullptr; }
    bool HasTarget() const { return bool(_currentTarget); }
    Ref<Button> GetCurrentTarget() const { return _currentTarget; }

    void Update() override;

private:
    void PlaceShield() const;

    Ref<RectTransform> _shield;  // keeps the touch from the button itself while there is an action
    Ref<Button> _currentTarget;
    std::function<void()> _interceptAction;
};

}  // namespace ombrik
