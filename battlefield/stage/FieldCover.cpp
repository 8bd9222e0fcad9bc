/*
 * Enabled covers enter themselves in a shared list, from which WayBelow works out how far an area
 * must go down.
 */
#include "battlefield/stage/FieldCover.h"

#include <algorithm>
#include <vector>

#include "platform/data/Describe.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(FieldCover, _label)

namespace {
std::vector<const FieldCover*> covers;  // the active ones
}  // namespace

void FieldCover::OnEnabled() { covers.push_back(this); }
void FieldCover::OnDisabled() { std::erase(covers, this); }

Rect FieldCover::Area() const {
    const auto element = Owner()->GetComponent<RectTransform>();
    const Affine toScreen = ElementFrame::ToScreen(*Owner());
    // Y grows upwards, so the label reaches below zero.
    return Rect::Between(toScreen.Apply({0, -_label}), toScreen.Apply(element->Area().Size()));
}

float FieldCover::WayBelow(Rect area) {
    std::vector<Rect> all;
    for (const FieldCover* cover : covers) all.push_back(cover->Area());
    // From above, since below one the next may begin.
    std::ranges::sort(all, std::greater(), [](const Rect& cover) { return cover.Max().Y; });
    const float start = area.Y;
    for (const Rect& cover : all) {
        // An area at 80, 20 high, goes to 70 below a cover from 90 to 120, then to 40 below one
        // from 60 to 75; the result is 40.
        if (cover.Overlaps(area)) area.Y = cover.Y - area.Height;
    }
    return start - area.Y;
}

}  // namespace ombrik
