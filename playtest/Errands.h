#pragma once

#include <functional>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"
#include "playtest/Player.h"

namespace ombrik {

// What somebody does at home between his runs. He finds each control where it lies open, presses it, and looks at what comes.
class Errands {
public:
    // A control to press; null while it isn't there.
    struct Step {
        template <class T>
        Step(T find, bool isOptional = false) : Find(std::move(find)), IsOptional(isOptional) {}
        std::function<Ref<SceneObject>()> Find;
        bool IsOptional;
    };
    struct Errand {
        std::string Name;
        // From the lobby's home on. The last one brings something, and is pressed as long as it is there.
        std::vector<Step> Way;
        double Hours = 0;                 // after which it can be done again; 0 for what waits for no clock
        void (*Play)(Player&) = nullptr;  // the run to which it leads; once in a visit
    };
    static const std::vector<Errand>& All();

    Errands(PlayedGame& game, Player& player) : _game(game), _hand(game.Hand), _player(player) {}

    // `isDone` hears of each thing that he has got. Raises an Error when a button lies buried or does nothing.
    void Run(const std::function<void(const Errand&)>& isDone);
    // Answers what the lobby presents.
    void Settle();
    static bool IsHome();

private:
    bool Try(const Errand& errand);
    void GoHome();
    void Leave(const Ref<SceneObject>& window);
    bool Press(const Ref<SceneObject>& control);
    bool BringIntoSight(const Ref<SceneObject>& control);

    PlayedGame& _game;
    Hand& _hand;
    Player& _player;
};

}  // namespace ombrik
