/*
 * Swaps an element between its usual rectangle and scale and those for wide screens, whenever the
 * screen crosses 3:2: 1920 x 1080 counts as wide (3840 >= 3240).
 */
#include "platform/ui/WideShape.h"

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(WideShape, _shape, _scale)

void WideShape::Fit() {
    const bool isWide = 2 * Display::Width() >= 3 * Display::Height();
    if (isWide == _isWide) return;
    _isWide = isWide;
    const auto rect = RectTransform::Of(*Owner());
    // Read just before it is overwritten, so the way back restores what the element had then.
    if (isWide) {
        _usualShape = {rect->AnchorMin(), rect->AnchorMax(), rect->Pivot(), rect->AnchoredPosition(),
                       rect->SizeDelta()};
        _usualScale = Owner()->LocalScale().X;
    }
    rect->SetShape(isWide ? RectShape::FromText(_shape) : _usualShape);
    const float scale = isWide ? _scale : _usualScale;
    Owner()->SetLocalScale({scale, scale, 1});
}

}  // namespace ombrik
