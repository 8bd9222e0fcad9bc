#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Shows the developers' overlay while there is access to it. Nothing of the overlay is created before; this
// component is all that the main scene holds of the tools.
class CheatManager : public Component {
    DESCRIBED_CLASS(CheatManager, Component)

public:
    void ShowCheatMenu();
    void HideCheatMenu();

    void OnCreated() override;
    void OnDestroyed() override { HideCheatMenu(); }
};

}  // namespace ombrik
