/*
 * Handles the Escape key once per press in the input phase. A press first takes the focus from
 * whatever has it and does nothing else; without a focus it looks through the BackKey components
 * of the scenes and triggers one that can go back at that moment.
 */
#include "platform/ui/BackKey.h"

#include <algorithm>
#include <array>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

DESCRIBE(BackKey, _leave, _isLast)

namespace {

// Whether a touch would reach it in its middle or, for the area around a popup, in a corner of the screen.
bool IsInReach(const SceneObject& button) {
    const Vec2 screen = Display::Size();
    const Vec2 middle = ElementFrame::MiddleOnScreen(button);
    // On a screen of 1080 by 1920 the corners are tried at (1, 1), (1, 1919), (1079, 1) and (1079,
    // 1919).
    return std::ranges::any_of(
        std::array{middle, Vec2{1, 1}, Vec2{1, screen.Y - 1}, Vec2{screen.X - 1, 1}, screen - Vec2{1, 1}},
        [&](Vec2 point) {
            const auto hits = EventSystem::RaycastAll(point);
            return !hits.empty() && hits.front()->IsBelow(button);
        });
}

const FrameHook hook(FramePhase::Input, 2, [] {
    if (!Input::IsKeyPressed(KeyCode::Escape)) return;
    if (EventSystem::Focus()) return EventSystem::SetFocus(nullptr);
    auto ways = Scenes::FindAll<BackKey>();
    // Searched from the back: with L as the last way, A, L, B becomes L, A, B and is tried as B,
    // A, L.
    std::ranges::stable_partition(ways, [](const auto& key) { return key->IsLast(); });
    const auto way =
        std::find_if(ways.rbegin(), ways.rend(), [](const auto& key) { return key->CanGoBack(); });
    if (way != ways.rend()) (*way)->GoBack();
});

}  // namespace

// With a Selectable its state alone decides, even if _leave has bindings.
bool BackKey::CanGoBack() const {
    const auto button = Owner()->GetComponent<Selectable>();
    return (button ? button->IsInteractable() : _leave.HasBindings()) && IsInReach(*Owner());
}

void BackKey::GoBack() {
    if (_leave.HasBindings())
        _leave.Raise();
    else
        EventSystem::Click(Owner());
}

}  // namespace ombrik
