#pragma once

#include "platform/draw/Renderer.h"
#include "platform/draw/TextLabel.h"

namespace ombrik {

// A text in the world, around the place of its object. Its font sizes are those of the UI: 100 are one unit.
class WorldText : public Renderer, public TextLabel, public IAnimated {
    DESCRIBED_CLASS(WorldText, Renderer)

public:
    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    std::optional<AnimatedProperty> FindAnimated(std::string_view property) override {
        return AnimatedColor(_color, property);
    }

private:
    const TextLayout& Layout() const;
    Affine ToWorld() const;

    Vec2 _area{0, 0};  // in units; 0 for as much as the text takes
};

}  // namespace ombrik
