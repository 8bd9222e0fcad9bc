/*
 * Switches vertical scrolling on or off by comparing two heights whenever Refresh is called.
 */
#include "framework/spare/ScrollEnabler.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(ScrollEnabler, (_content, Optional), (_viewport, Optional), Refresh)

void ScrollEnabler::Refresh() {
    if (!_content || !_viewport) return;
    // Equal heights count as fitting: 500 against 500 gives false, 501 against 500 true.
    Owner()->GetComponent<ScrollRect>()->SetVertical(_content->Height() > _viewport->Height());
}

}  // namespace ombrik
