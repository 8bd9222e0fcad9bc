#pragma once

#include <functional>

#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

class ScrollRectExtensions {
public:
    // The vertical position in which the view begins that far below the top of the content; the nearest that there is.
    static float PositionBelowTop(const ScrollRect& scrollRect, float units);

    // Scrolls vertically until the top of the view shows the target. The target's place is taken as if its
    // parent began at the top of the content; `offset` says how far below that the parent really begins. A
    // target inside `visibleArea` stays where it is, unless `always`. Returns whether it had to scroll.
    // `onComplete` is called in either case, once the target is in its place.
    static bool TryScrollToTarget(const Ref<ScrollRect>& scrollRect, const Ref<RectTransform>& visibleArea,
                                  const Ref<RectTransform>& target,
                                  std::function<void()> onComplete = nullptr, float offset = 0,
                                  bool always = false);

    static bool RectContainsAnother(const RectTransform& a, const RectTransform& b);
};

}  // namespace ombrik
