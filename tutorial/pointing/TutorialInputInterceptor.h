#pragma once

#include <functional>

#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class RectTransform;

// Lets the player press one button while the tutorial's layer blocks everything else. Other things that cover
// the button, such as a popup, still block it.
class TutorialInputInterceptor : public Component {
    DESCRIBED_CLASS(TutorialInputInterceptor, Component)

public:
    // The next touch on the button clicks it.
    void SetTarget(Ref<Button> button);
    // The next touch on the button calls `action` instead of clicking it.
    void SetInterceptTarget(Ref<Button> button, std::function<void()> action);
    void ClearTarget() { _currentTarget = nullptr; }  // keeps the action
    void ClearInterceptAction() { _interceptAction = nullptr; }
    bool HasTarget() const { return bool(_currentTarget); }
    Ref<Button> GetCurrentTarget() const { return _currentTarget; }

    void Update() override;

private:
    void PlaceShield() const;

    Ref<RectTransform> _shield;  // covers the button while there is an action, so that it isn't clicked
    Ref<Button> _currentTarget;
    std::function<void()> _interceptAction;
};

}  // namespace ombrik
