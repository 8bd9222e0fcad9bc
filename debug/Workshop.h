#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// A board to try, without a run around it.
class Workshop : public Component {
    DESCRIBED_CLASS(Workshop, Component)

public:
    void OnFirstFrame() override;
};

}  // namespace ombrik
