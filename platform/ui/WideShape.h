#pragma once

#include <string>

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// The place and size that the element beside it has while the screen is half as wide again as high, or wider. There is
// less height for everything then, and room beside it:
//
//     "rect": "top *x700", "WideShape": "left 50%x*"
class WideShape : public Component {
    DESCRIBED_CLASS(WideShape, Component)

public:
    using Requires = RectTransform;

    void OnEnabled() override { Fit(); }
    void Update() override { Fit(); }

private:
    void Fit();

    std::string _shape;  // as in "rect"
    RectShape _usualShape;
    float _scale = 1, _usualScale = 1;
    bool _isWide = false;
};

}  // namespace ombrik
