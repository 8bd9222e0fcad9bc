#pragma once

#include <functional>

#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

class ScrollRectExtensions {
public:
    // Scrolls vertically until the view begins at the target, whose place is taken as if its parent began
    // at the top of the content; `offset` is how far below that the parent does begin. A target that lies in
    // `visibleArea` already is left there, unless `always`. Tells whether it had to scroll; `onComplete` is
    // called in either case, when the target is there.
    static bool TryScrollToTarget(const Ref<ScrollRect>& scrollRect, const Ref<RectTransform>& visibleArea,
                                  const Ref<RectTransform>& target,
                                  std::function<void()> onComplete = nullptr, float offset = 0,
                                  bool always = false);

    static bool RectContainsAnother(const RectTransform& a, const RectTransform& b);
};

// Lets a view scroll only while there is more than it can show.
class ScrollEnabler : public Component {
    DESCRIBED_CLASS(ScrollEnabler, Component)

public:
    void Refresh();  // after the content has changed

private:
    Ref<RectTransform> _content;
    Ref<RectTransform> _viewport;
};

}  // namespace ombrik
