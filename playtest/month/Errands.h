#pragma once

#include <functional>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"
#include "playtest/players/Player.h"

namespace ombrik {

// What somebody does at home between his runs. He finds each control where it lies open, presses it, and looks at what comes.
class Errands {
public:
    // A control to press; null while it isn't there.
    struct Step {
        template <class T>
        Step(T find, bool isOptional = false) : Find(std::move(find)), IsOptional(isOptional) {}
        template <class T>
        Step(T field, const char* text) : Find(std::move(field)), Text(text) {}
        std::function<Ref<SceneObject>()> Find;
        bool IsOptional = false;
        std::string Text;  // that he types there
    };
    struct Rules {
        double Hours = 0;  // after which it can be done again; 0 for what waits for no clock
        int Most = 0;      // so often in a month, since it costs money or makes a difference; 0 for no limit
        bool AsksServer = false;          // and waits for the answer
        const char* Store = "";           // how the store answers, see LocalStoreSettings
        bool IsInVain = false;            // it mustn't bring anything
        void (*Play)(Player&) = nullptr;  // the run to which it leads; once in a visit
    };
    struct Errand {
        std::string Name;  // what has no way comes to him by itself: see Player::Takes
        // From the lobby's home on. The last one brings something, and is pressed as long as it is there.
        std::vector<Step> Way;
        Errands::Rules Rules = {};
    };
    static constexpr const char *Mail = "e-mail for the account", *OtherDevice = "another device";
    static const std::vector<Errand>& All();

    Errands(PlayedGame& game, Player& player) : _game(game), _hand(game.Hand), _player(player) {}

    // `isDone` hears of each thing that he has got. Raises an Error when a button lies buried or does nothing.
    void Run(const std::function<bool(const Errand&)>& isWanted,
             const std::function<void(const Errand&)>& isDone);
    // That one alone; false when it can't be done now.
    bool Do(const std::string& name);
    // Answers what the lobby presents.
    void Settle();
    static bool IsHome();

private:
    bool Try(const Errand& errand);
    void GoHome();
    bool Go(const Errand& errand);
    void LeaveWindows();
    void WatchVideo() const;  // to its end
    void WaitFor(const std::function<bool()>& isSo) const;
    void Type(const std::string& text) const;
    bool Press(const Ref<SceneObject>& control);
    bool BringIntoSight(const Ref<SceneObject>& control);

    PlayedGame& _game;
    Hand& _hand;
    Player& _player;
    std::vector<Ref<SceneObject>> _windows;  // in which he has pressed
};

}  // namespace ombrik
