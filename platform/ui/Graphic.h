#pragma once

#include "platform/draw/Affine.h"
#include "platform/motion/Animated.h"
#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

class Painter;

// Something to see in a canvas that fills the rectangle of its object. It is also what pointers meet.
class Graphic : public Component, public IAnimated {
    DESCRIBED_CLASS(Graphic, Component)

public:
    using Requires = RectTransform;

    virtual ombrik::Color Color() const = 0;
    virtual void SetColor(ombrik::Color color) = 0;
    float Alpha() const { return Color().A; }
    void SetAlpha(float alpha) { SetColor(Color().WithAlpha(alpha)); }

    // Otherwise pointers go through it.
    bool IsRaycastTarget() const { return _isRaycastTarget; }
    void SetRaycastTarget(bool isTarget) { _isRaycastTarget = isTarget; }

    // `toScreen` leads from the rectangle, whose lower left corner is the origin, to pixels of the screen.
    virtual void Draw(Painter& painter, const Affine& toScreen, Vec2 size) const = 0;

    // For the control that it shows the state of: goes over the colour.
    void SetTint(ombrik::Color tint) { _tint = tint; }
    ombrik::Color Tint() const { return _tint; }

    Ref<ombrik::RectTransform> Rectangle() const;
    std::optional<AnimatedProperty> FindAnimated(std::string_view property) override;

protected:
    bool _isRaycastTarget = true;

private:
    ombrik::Color _tint;
};

}  // namespace ombrik
