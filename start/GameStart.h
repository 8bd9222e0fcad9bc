#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

// Boots the game into another scene than the usual one, for scenes that need its services. The whole file of such a scene:
//     {"scene": [{"name": "Start", "GameStart": "TreasuryHall"}]}
class GameStart : public Component {
    DESCRIBED_CLASS(GameStart, Component)

public:
    void OnFirstFrame() override;

private:
    std::string _mainScene;
};

}  // namespace ombrik
