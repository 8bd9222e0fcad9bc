#include "tutorial/pointing/TutorialInputInterceptor.h"

#include <algorithm>
#include <utility>

#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

DESCRIBE(TutorialInputInterceptor)

void TutorialInputInterceptor::SetTarget(Ref<Button> button) {
    _currentTarget = button;
    _interceptAction = nullptr;
}

void TutorialInputInterceptor::SetInterceptTarget(Ref<Button> button, std::function<void()> action) {
    _currentTarget = button;
    _interceptAction = std::move(action);
}

void TutorialInputInterceptor::Update() {
    if (!_currentTarget || Input::Touches().empty() || !_currentTarget->IsInteractable()) return;
    const Touch& touch = Input::Touches().front();
    if (touch.Phase != TouchPhase::Began) return;
    const auto hits = EventSystem::RaycastAll(touch.Position);
    const auto isTarget = [&](const Ref<SceneObject>& hit) {
        return hit->GetComponentInParent<Button>() == _currentTarget;
    };
    const auto hit = std::ranges::find_if(hits, isTarget);
    if (hit == hits.end()) return;
    const auto button = std::exchange(_currentTarget, nullptr);
    if (_interceptAction)
        std::exchange(_interceptAction, nullptr)();
    else if (hit != hits.begin())  // what nothing covers hears of the touch itself
        EventSystem::Click(button->Owner(), {.PointerId = touch.Id, .Position = touch.Position});
}

}  // namespace ombrik
