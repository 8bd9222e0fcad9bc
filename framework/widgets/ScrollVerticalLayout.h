#pragma once

#include "framework/widgets/ScrollLayout.h"

namespace ombrik {

// A long list, from top to bottom or, reversed, from bottom to top.
class ScrollVerticalLayout : public ScrollLayout {
    DESCRIBED_CLASS(ScrollVerticalLayout, ScrollLayout)

public:
    Vec2 GetPosition(int index) const override;
    // The height of a line that leads from the lowest element up to this one.
    float GetFillHeightFromBottom(int targetIndex) const;
    bool ReverseOrder() const { return _reverseOrder; }

protected:
    int LastLine() const override { return Size() - 1; }
    Vec2 ContentSize() const override;
    bool IsReversed() const override { return _reverseOrder; }

private:
    bool _reverseOrder = false;
};

}  // namespace ombrik
