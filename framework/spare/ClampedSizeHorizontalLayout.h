#pragma once

#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik {

// A row whose children have a smallest and a largest width. They shrink towards the former when there is too
// little room, and share by weight what is left over.
class ClampedSizeHorizontalLayout : public HorizontalLayoutGroup {
    DESCRIBED_CLASS(ClampedSizeHorizontalLayout, HorizontalLayoutGroup)

public:
    void Arrange(LayoutAxis axis) override;

protected:
    LayoutSize MeasureChildren(LayoutAxis axis) const override;

private:
    struct Cell {
        float Min, Max;
        float Preferred;
        float Weight;
    };
    Cell CellOf(const RectTransform& child) const;

    // Of every child; without effect unless above 0.
    float _globalMinChildWidth = -1;
    float _globalMaxChildWidth = -1;
    bool _redistributeExtra = true;  // what a child cannot take goes to the others
};

}  // namespace ombrik
