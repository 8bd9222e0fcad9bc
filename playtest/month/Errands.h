#pragma once

#include <functional>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"
#include "playtest/players/Player.h"

namespace ombrik {

// What a player does in the lobby between two runs. Each errand is a way of controls to press, after which the player
// must own something else than before.
class Errands {
public:
    // Returns the control to press, or null if it isn't there.
    struct Step {
        template <class T>
        Step(T find, bool isOptional = false) : Find(std::move(find)), IsOptional(isOptional) {}
        template <class T>
        Step(T field, const char* text) : Find(std::move(field)), Text(text) {}
        std::function<Ref<SceneObject>()> Find;
        bool IsOptional = false;
        std::string Text;  // to type into the control
    };
    struct Rules {
        double Hours = 0;         // until the errand is possible again; 0 if it doesn't depend on time
        int Most = 0;             // how often in a month; 0: any number of times
        bool AsksServer = false;  // the steps and their result depend on answers of the server
        const char* Store = "";   // the result of the next purchase, see LocalStoreSettings
        bool IsInVain = false;    // the player must not get anything, as from a failed purchase
        // plays the run that the errand leads to; such errands are done once in a visit
        void (*Play)(Player&) = nullptr;
    };
    struct Errand {
        std::string Name;  // errands without a way happen during runs, see Player::Takes
        // Begins in the lobby's home. The last step is repeated as long as its control is there.
        std::vector<Step> Way;
        Errands::Rules Rules = {};
    };
    static constexpr const char *Mail = "e-mail for the account", *OtherDevice = "another device";
    static const std::vector<Errand>& All();

    Errands(PlayedGame& game, Player& player) : _game(game), _hand(game.Hand), _player(player) {}

    // Does all wanted errands. `isDone` is called after each. Raises an Error if a button is covered or has no effect.
    void Run(const std::function<bool(const Errand&)>& isWanted,
             const std::function<void(const Errand&)>& isDone);
    // Does a single errand. Returns false if that isn't possible now.
    bool Do(const std::string& name);

private:
    bool Try(const Errand& errand);
    bool Go(const Errand& errand);
    void LeaveWindows();
    void WatchVideo() const;  // until the end, if one runs
    void WaitFor(const std::function<bool()>& isSo) const;
    void Type(const std::string& text) const;
    bool Press(const Ref<SceneObject>& control);
    bool BringIntoSight(const Ref<SceneObject>& control);

    PlayedGame& _game;
    Hand& _hand;
    Player& _player;
    std::vector<Ref<SceneObject>> _windows;  // popups in which something was pressed
};

}  // namespace ombrik
