#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Writes the version of the game, and the environment of its server, into the text on the same object.
class VersionLabel : public Component {
    DESCRIBED_CLASS(VersionLabel, Component)

public:
    void OnCreated() override;
};

}  // namespace ombrik
