#pragma once

#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik {

// Beside a ScrollRect: its content is as wide as the view and as high as it needs. The view asks for that height
// too, but can do with less, so a window grows with its content until the screen is full, and scrolls from then
// on. Whenever it appears, it begins at the top.
class ViewportLayout : public LayoutGroup {
    DESCRIBED_CLASS(ViewportLayout, LayoutGroup)

public:
    void Arrange(LayoutAxis axis) override;
    void OnEnabled() override;

protected:
    LayoutSize MeasureChildren(LayoutAxis axis) const override;
};

}  // namespace ombrik
