#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Hurts the unit that it is attached to, again and again.
class SimpleDOTController : public Component {
    DESCRIBED_CLASS(SimpleDOTController, Component)

public:
    int Id = 0;  // effects of the same kind have the same
};

}  // namespace ombrik
