#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Gives the canvas beside it the same size in units on every screen. It is never narrower than the reference,
// so that nothing is cut off at the sides.
class CanvasScaler : public Component {
    DESCRIBED_CLASS(CanvasScaler, Component)

public:
    Vec2 ReferenceResolution{1080, 1920};
    // 0: always as wide as the reference, 1: always as high; between them a mixture.
    float MatchWidthOrHeight = 0;

    float ScaleFor(Vec2 screenSize) const;  // pixels for each unit
};

}  // namespace ombrik
