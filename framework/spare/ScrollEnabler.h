#pragma once

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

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
