#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/ScrollRect.h"
#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik {

// Beside a ScrollRect: its content is as wide as the view and as high as it needs. The view asks for that height
// too, but can do with less, so a window grows with its content until the screen is full, and scrolls from then
// on. Whenever it appears, it begins at the top.
class ViewportLayout : public LayoutGroup {
    DESCRIBED_CLASS(ViewportLayout, LayoutGroup)

public:
    // However far it is scrolled, it stays there.
    void Arrange(LayoutAxis axis) override {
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

    void OnEnabled() override {
        LayoutGroup::OnEnabled();
        if (const auto view = Owner()->GetComponent<ScrollRect>()) view->SetVerticalNormalizedPosition(1);
    }

protected:
    LayoutSize MeasureChildren(LayoutAxis axis) const override {
        LayoutSize size{0, 0, 0};
        for (const Ref<RectTransform>& child : Children())
            size.Preferred = std::max(size.Preferred, SizeOfChild(*child, axis).Preferred);
        return size;
    }
};
DESCRIBE(ViewportLayout)

}  // namespace ombrik
