/*
 * Disables the controls under a single finger, except the one allowed target, and enables them
 * again when the press is over. Update collects them frame by frame, also while the finger slides,
 * and only marks the end of the press; LateUpdate, or disabling the component, then restores them.
 * Nothing more is disabled while the target itself is covered by another popup or canvas, so that
 * controls lying on top stay usable.
 */
#include "tutorial/spare/TutorialButtonPressHelper.h"

#include <algorithm>
#include <utility>

#include "framework/popups/Popup.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

DESCRIBE(TutorialButtonPressHelper, SetSingleTarget)

Ref<Selectable> TutorialButtonPressHelper::SingleTarget;

namespace {

const ResetHook reset([] { TutorialButtonPressHelper::SingleTarget = nullptr; });

// The popup that contains the element, or else the outermost canvas.
Ref<SceneObject> RootOf(const SceneObject& element) {
    if (const auto popup = element.GetComponentInParent<Popup>()) return popup->Owner();
    Ref<SceneObject> root;
    // Climbs from canvas to canvas, so a nested one gives way to its outermost ancestor; without
    // any canvas the result is null.
    for (auto canvas = element.GetComponentInParent<Canvas>(); canvas;) {
        root = canvas->Owner();
        const auto parent = root->Parent();
        canvas = parent ? parent->GetComponentInParent<Canvas>() : nullptr;
    }
    return root;
}

// Whether no other popup or canvas covers it.
bool IsClear(const Selectable& target) {
    const auto root = RootOf(*target.Owner());
    const auto hits = EventSystem::RaycastAll(RectTransform::Of(*target.Owner())->WorldRect().Center());
    const auto other = std::ranges::find_if(hits, [&](const auto& hit) { return RootOf(*hit) != root; });
    return other == hits.end() || (*other)->template GetComponentInParent<Selectable>() == &target;
}

}  // namespace

void TutorialButtonPressHelper::Update() {
    if (!SingleTarget || Input::Touches().size() != 1) return;
    const Touch& touch = Input::Touches().front();
    if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled)
        didUpdateThisFrame = true;
    else
        Press(touch.Position);
}

void TutorialButtonPressHelper::Press(Vec2 place) {
    if (!IsClear(*SingleTarget)) return;
    for (const auto& hit : EventSystem::RaycastAll(place)) {
        const auto control = hit->GetComponentInParent<Selectable>();
        // Skipping controls that are already off keeps Restore from enabling those that other code
        // had disabled, and keeps one from being listed twice during a long press.
        if (!control || control == SingleTarget || !control->IsInteractable()) continue;
        control->SetInteractable(false);
        allDisableSelectables.push_back(control);
    }
}

void TutorialButtonPressHelper::LateUpdate() {
    if (std::exchange(didUpdateThisFrame, false)) Restore();
}

void TutorialButtonPressHelper::Restore() {
    // The list is emptied first, and a control may have been destroyed during the press.
    for (const auto& control : std::exchange(allDisableSelectables, {})) {
        if (control) control->SetInteractable(true);
    }
}

}  // namespace ombrik
