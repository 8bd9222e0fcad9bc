#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Shows the developers' overlay while there is access to it. Until then nothing of it is made: this is all that the game's
// own scene has of the tools.
class CheatManager : public Component {
    DESCRIBED_CLASS(CheatManager, Component)

public:
    void ShowCheatMenu();
    void HideCheatMenu();

    void OnCreated() override;
    void OnDestroyed() override { HideCheatMenu(); }
};

}  // namespace ombrik
