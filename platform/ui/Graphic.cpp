/*
 * Finds the rectangle of a graphic and offers its colour and alpha to animations, by way of the
 * virtual colour methods, so that each kind of graphic can store its colour itself.
 */
#include "platform/ui/Graphic.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Graphic, (_isRaycastTarget, "raycastTarget"))

Ref<RectTransform> Graphic::Rectangle() const { return RectTransform::Of(*Owner()); }

std::optional<AnimatedProperty> Graphic::FindAnimated(std::string_view property) {
    if (property == "color") {
        return AnimatedProperty{[this] { return TweenValue(Color()); },
                                [this](const TweenValue& value) { SetColor(value.As<ombrik::Color>()); }};
    }
    if (property == "alpha") {
        // Also ends in SetColor, with the rest of the current colour kept.
        return AnimatedProperty{[this] { return TweenValue(Alpha()); },
                                [this](const TweenValue& value) { SetAlpha(value.As<float>()); }};
    }
    return {};
}

}  // namespace ombrik
