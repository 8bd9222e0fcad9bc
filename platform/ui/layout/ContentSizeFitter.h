#pragma once

#include "platform/data/Enumeration.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

DESCRIBED_ENUM(FitMode, Unconstrained, PreferredSize)

// Gives its object the size that its text or its layout group asks for. It grows away from the edge that it
// hangs on, or around its pivot when that is not in the middle. Children of a layout group need none: the
// group does it.
//
//     "ContentSizeFitter": {"vertical": "PreferredSize"}
//     "ContentSizeFitter": {"vertical": "PreferredSize", "margin": 100}      keeps within its parent
class ContentSizeFitter : public LayoutController {
    DESCRIBED_CLASS(ContentSizeFitter, LayoutController)

public:
    void Arrange(LayoutAxis axis) override;
    std::size_t State() const override;

private:
    FitMode _horizontal = FitMode::Unconstrained;
    FitMode _vertical = FitMode::Unconstrained;
    std::optional<float> _margin;  // what stays free of its parent on each side, however much is asked for
};

DESCRIBED_ENUM(AspectMode, WidthControlsHeight, FitInParent, EnvelopeParent)

// Keeps the shape of its object, around the pivot.
class AspectRatioFitter : public LayoutController {
    DESCRIBED_CLASS(AspectRatioFitter, LayoutController)

public:
    void Arrange(LayoutAxis axis) override;
    std::size_t State() const override;

private:
    float _aspectRatio = 1;  // width by height
    AspectMode _mode = AspectMode::WidthControlsHeight;
};

}  // namespace ombrik
