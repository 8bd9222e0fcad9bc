#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "playtest/PlayedGame.h"
#include "playtest/players/Player.h"

namespace ombrik {

class GearSpawnerController;
enum class GameState;

// Writes down what it sees while it plays. In the first three shops it tries all that a board offers. After some seconds all
// enemies of a fight fall, so that no step of a unit decides what comes.
class Diarist : public Player {
public:
    // What he tells of runs: popups, what the board offers and does, or also all that the screen shows in the first fights.
    enum class Interest { Popups, Board, Screen };
    Diarist(PlayedGame& game, Interest interest);

    // Plays a run, and returns in the lobby when that presents nothing more.
    void PlayAndTell(const std::string& title);
    // What is new on the page after he has done something at home.
    void TellHome(const std::string& deed);
    // The next run is lost in its second fight, goes on for gems, and is lost there again.
    void Lose() { _isLosing = _canRevive = true; }
    const std::string& Text() const { return _text; }

private:
    double SecondsToThink() const override { return 4; }
    void Trade() override;

    void Write(const std::string& line) { _text += line + "\n"; }
    void WriteOfRun(const std::string& line);
    bool TellsAll() const;                              // in the present fight
    void TellScreen(std::vector<std::string>& before);  // what is new there
    void TellNews();                                    // what the run's screen has never shown before
    void TellBoard();
    void TellArmies();

    // Does something, and tells what it costs and changes.
    void Try(const std::string& what, const std::function<void()>& act);
    void BuyAll();
    void MoveAround();
    void PayForAll();

    void Watch();
    void WatchFight(double secondsBefore);
    void WatchBoard();
    void WatchMoves(const SceneObject& object, const std::string& above);
    void WatchPopups();
    void PayForRevive(const SceneObject& popup);
    void BeginPhase();

    const Hand& _hand;
    const Interest _interest;
    std::string _text;
    std::vector<std::string> _screen, _home;                // as they were told last
    std::map<std::string, std::vector<std::string>> _told;  // of popups
    std::set<std::string> _known;                           // lines of runs, whatever their numbers
    std::set<std::string> _heard;                           // since the phase began
    std::set<std::string> _moved;                           // or has come or gone since then, on the screen
    std::map<std::string, std::pair<Vec3, float>> _poses;   // scale and alpha of its parts
    std::string _hint, _forecast;  // what the board says, and what the hand showed last
    bool _isLosing = false, _canRevive = false;
    GameState _phase{};
    double _seconds = 0, _popupSeconds = 0;  // since the phase began, and since the popup came
    Ref<SceneObject> _popup;
    std::vector<std::pair<Ref<GearSpawnerController>, int>>
        _releases;  // how many there were when the fight began
};

}  // namespace ombrik
