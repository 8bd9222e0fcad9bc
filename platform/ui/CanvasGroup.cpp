/*
 * Input is allowed only if no enabled group on the object or above it forbids it, and the alpha is
 * offered to animations as "alpha".
 */
#include "platform/ui/CanvasGroup.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(CanvasGroup, _alpha, (_isInteractable, "interactable"), (_blocksRaycasts, "blocksRaycasts"))

bool CanvasGroup::IsInteractable(const SceneObject& object) {
    for (const SceneObject* each = &object; each; each = each->Parent().Get()) {
        for (const auto& component : each->Components()) {
            const auto* group = component->As<CanvasGroup>();
            // One refusal decides, so a group lower down can't switch input on again; a disabled
            // group has no say.
            if (group && group->IsEnabled() && !group->_isInteractable) return false;
        }
    }
    return true;
}

std::optional<AnimatedProperty> CanvasGroup::FindAnimated(std::string_view property) {
    if (property != "alpha") return {};
    return AnimatedProperty{[this] { return TweenValue(_alpha); },
                            [this](const TweenValue& value) { _alpha = value.As<float>(); }};
}

}  // namespace ombrik
