/*
 * Looks at each new touch and decides whether it may reach the target button through the
 * tutorial's own layer. Update goes through what lies under the touch, skips the layer, and either
 * clicks the button, calls the action in its place or lets the player be reminded. Each accepted
 * touch uses up the target, so callers have to set it again for another press.
 */
#include "tutorial/pointing/TutorialInputInterceptor.h"

#include <algorithm>
#include <utility>

#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

DESCRIBE(TutorialInputInterceptor, _shield)

void TutorialInputInterceptor::SetTarget(Ref<Button> button) { SetInterceptTarget(button, nullptr); }

void TutorialInputInterceptor::SetInterceptTarget(Ref<Button> button, std::function<void()> action) {
    _currentTarget = button;
    _interceptAction = std::move(action);
    PlaceShield();
}

void TutorialInputInterceptor::PlaceShield() const {
    const bool isNeeded =
        _interceptAction && _currentTarget && _currentTarget->Owner()->IsActiveInHierarchy();
    _shield->Owner()->SetActive(isNeeded);
    if (!isNeeded) return;
    const Rect area = RectTransform::Of(*_currentTarget->Owner())->WorldRect();
    _shield->Owner()->SetPosition(area.Center());
    // The rectangle is in world units and the size in the shield's own, so a button 200 wide needs
    // a size of 100 at a scale of 2.
    _shield->SetSize(area.Size() / _shield->Owner()->Scale().X);
}

void TutorialInputInterceptor::Update() {
    // Repeated in each frame, because the button can move, hide or lose its action at any time.
    PlaceShield();
    if (!_currentTarget || Input::Touches().empty() || !_currentTarget->IsInteractable()) return;
    const Touch& touch = Input::Touches().front();
    if (touch.Phase != TouchPhase::Began) return;

    const auto hits = EventSystem::RaycastAll(touch.Position);
    // Finds the topmost thing that isn't just part of the tutorial's layer. Buttons within the
    // layer do count, so they can be targets or block one.
    const auto hit = std::ranges::find_if(hits, [&](const Ref<SceneObject>& each) {
        return !each->IsBelow(*Owner()) || each->GetComponentInParent<Button>();
    });
    if (hit == hits.end() || (*hit)->GetComponentInParent<Button>() != _currentTarget) {
        const bool isBlocked = !hits.empty() && hits.front()->IsBelow(*Owner());
        // Beckons only if the layer itself took the touch, not if a popup or one of the layer's
        // buttons did.
        if (isBlocked && hit != hits.begin())
            Owner()->GetComponent<TutorialUISystem>()->Beckon(touch.Position);
        return;
    }
    // Target and action are emptied before the call, so that whatever it starts can set new ones
    // without losing them.
    const auto button = std::exchange(_currentTarget, nullptr);
    if (_interceptAction)
        std::exchange(_interceptAction, nullptr)();
    else if (hit != hits.begin())  // if nothing covers the button, it gets the touch anyway
        EventSystem::Click(button->Owner(), {.PointerId = touch.Id, .Position = touch.Position});
}

}  // namespace ombrik
