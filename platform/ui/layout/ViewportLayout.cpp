#include "platform/ui/layout/ViewportLayout.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(ViewportLayout)

LayoutSize ViewportLayout::MeasureChildren(LayoutAxis axis) const {
    LayoutSize size{0, 0, 0};
    for (const Ref<RectTransform>& child : Children())
        size.Preferred = std::max(size.Preferred, SizeOfChild(*child, axis).Preferred);
    return size;
}

void ViewportLayout::OnEnabled() {
    LayoutGroup::OnEnabled();
    if (const auto view = Owner()->GetComponent<ScrollRect>()) view->SetVerticalNormalizedPosition(1);
}

// However far it is scrolled, it stays there.
void ViewportLayout::Arrange(LayoutAxis axis) {
    for (const Ref<RectTransform>& child : Children()) {
        if (axis == LayoutAxis::Horizontal) {
            Place(*child, axis, 0, Length(axis));
            continue;
        }
        const float top = child->LocalPosition().Y + child->Area().Max().Y;
        const float height = std::max(SizeOfChild(*child, axis).Preferred, Length(axis));
        Place(*child, axis, Rectangle()->Area().Max().Y - top, height);
    }
}

}  // namespace ombrik
