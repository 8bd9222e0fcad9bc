#include "platform/ui/CanvasScaler.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CanvasScaler, (ReferenceResolution, "referenceResolution"),
         (MatchWidthOrHeight, "matchWidthOrHeight"))

float CanvasScaler::ScaleFor(Vec2 screenSize) const {
    const float width = screenSize.X / ReferenceResolution.X, height = screenSize.Y / ReferenceResolution.Y;
    // Halfway between half the size and twice the size lies the size itself.
    const float scale = std::pow(width, 1 - MatchWidthOrHeight) * std::pow(height, MatchWidthOrHeight);
    return std::min(scale, width);
}

}  // namespace ombrik
