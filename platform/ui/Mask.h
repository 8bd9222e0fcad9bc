#pragma once

#include "platform/ui/RectTransform.h"

namespace ombrik {

// Cuts off what its children show beyond its rectangle, also for pointers. What its own object shows stays
// whole.
class Mask : public Component {
    DESCRIBED_CLASS(Mask, Component)

public:
    using Requires = RectTransform;
};

}  // namespace ombrik
