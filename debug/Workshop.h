#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class CombatSpawnerTestController;
class Text;

// A board to try, without a run around it: it sells whatever gears there are. "Fight" lets enemies come.
class Workshop : public Component {
    DESCRIBED_CLASS(Workshop, Component)

public:
    // Before the scene is loaded: what stands on the board (see BoardText.h), and whom its troops meet.
    static void Prepare(std::string board, std::string battle);

    void Fight();
    void Shop();
    void Reroll();  // other offers, for nothing

    void OnFirstFrame() override;

private:
    Routine PlaceBoard();
    void ShowCoins(float coins);

    Ref<Text> _coinsText;
    Ref<CombatSpawnerTestController> _spawner;
};

}  // namespace ombrik
