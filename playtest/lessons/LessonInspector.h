#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"

namespace ombrik {

// Turns the screen into all shapes whenever a lesson shows something new, and names what is wrong there: a fingertip beside its
// target, a speech box that covers it, a text that is cut.
class LessonInspector {
public:
    // The pictures go to that folder; none without one.
    LessonInspector(PlayedGame& game, std::filesystem::path pictures, std::string round)
        : _game(game), _pictures(std::move(pictures)), _round(std::move(round)) {}

    void Look();  // before the player touches anything
    int Faults() const { return static_cast<int>(_faults.size()); }

private:
    static std::vector<std::string> FindFaults();

    PlayedGame& _game;
    const std::filesystem::path _pictures;
    const std::string _round;
    std::set<std::string> _seen, _faults;
};

}  // namespace ombrik
