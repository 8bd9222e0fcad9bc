#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Shows the version of the game and the game server that it was built for, in the text beside it.
class VersionLabel : public Component {
    DESCRIBED_CLASS(VersionLabel, Component)

public:
    void OnCreated() override;
};

}  // namespace ombrik
