#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Marks an element that keeps the rest of the UI from being touched,
// but not the gears below it: those have locks of their own.
class GlassPane : public Component {
    DESCRIBED_CLASS(GlassPane, Component)
};

}  // namespace ombrik
