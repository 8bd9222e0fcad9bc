#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

// Starts the game with a scene of your own, which can use its services. This is a whole file of such a scene:
//     {"scene": [{"name": "Start", "GameStart": "WorkshopHall"}]}
class GameStart : public Component {
    DESCRIBED_CLASS(GameStart, Component)

public:
    void OnFirstFrame() override;

private:
    std::string _mainScene;
};

}  // namespace ombrik
