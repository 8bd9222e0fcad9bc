#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Plays the particles of its object, unless the same ones fly beside it already. For what a whole crowd may have at once, as
// when it is healed: dozens of such effects would hide it.
class SparseParticles : public Component {
    DESCRIBED_CLASS(SparseParticles, Component)

public:
    float Apart = 1.3f;

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace ombrik
