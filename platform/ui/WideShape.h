#pragma once

#include <string>

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// Pages in one column on high screens and in two on all others: fills its parent, as large as both columns fit beside each
// other. Elements below it take their WideShape with the second column.
class TwoColumns : public Component {
    DESCRIBED_CLASS(TwoColumns, Component)

public:
    using Requires = RectTransform;

    static bool Fit();  // two of them
    void OnEnabled() override { Update(); }
    void Update() override;

private:
    float _width = 2160;
    float _largest = 1.3333f;
};

// The place and size that the element beside it has while the screen is half as wide again as high, or wider. There is
// less height for everything then, and room beside it:
//
//     "rect": "top *x700", "WideShape": "left 50%x*"
class WideShape : public Component {
    DESCRIBED_CLASS(WideShape, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override;
    void Update() override { Fit(); }

private:
    void Fit();

    std::string _shape;  // as in "rect"
    RectShape _usualShape;
    float _scale = 1, _usualScale = 1;
    bool _isWide = false;
    bool _isColumn = false;
};

}  // namespace ombrik
