#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class CombatSpawnerTestController;
class Text;

// A board to experiment with, without a run around it: it sells any gears. "Fight" sends enemies.
class Workshop : public Component {
    DESCRIBED_CLASS(Workshop, Component)

public:
    struct Plan {
        std::string Board, BoardFile;            // the drawing of the board (see BoardText.h), and its file
        std::string Battle = "| 8 InfectedRat";  // the enemies of its troops
        int Seed = 1;                            // of its offers and fights
        bool IsMeasured = false;                 // plays a minute of combat by itself, and reports the result
    };
    static void Prepare(Plan plan);  // call it before the scene is loaded
    // For each spawner the promised releases and the actual ones; empty until the minute is over.
    static const std::string& Outcome();

    void Fight();
    void Shop();
    void Reroll();  // shows other offers, free of charge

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
