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
    struct Plan {
        std::string Board, BoardFile;  // what stands on it (see BoardText.h), and where that was written
        std::string Battle = "| 8 InfectedRat";  // whom its troops meet
        int Seed = 1;                            // of its offers and fights
        bool IsMeasured = false;  // it plays a minute of combat by itself, and says what came of it
    };
    static void Prepare(Plan plan);  // before the scene is loaded
    // For each spawner the releases that it promised and those that came; empty until the minute is over.
    static const std::string& Outcome();

    void Fight();
    void Shop();
    void Reroll();  // other offers, for nothing

    void OnFirstFrame() override;

private:
    Routine PlaceBoard();
    Routine Measure();
    void SendEnemies();
    void ShowCoins(float coins);

    Ref<Text> _coinsText;
    Ref<CombatSpawnerTestController> _spawner;
};

}  // namespace ombrik
