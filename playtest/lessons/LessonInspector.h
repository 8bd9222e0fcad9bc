#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"

namespace ombrik {

// Whenever a lesson shows something new, looks at it in all shapes of the screen, and reports mistakes: a finger that
// points beside its target, a speech box that covers the target, a text that is cut off.
class LessonInspector {
public:
    // `pictures` is the folder for pictures; empty for none.
    LessonInspector(PlayedGame& game, std::filesystem::path pictures, std::string round)
        : _game(game), _pictures(std::move(pictures)), _round(std::move(round)) {}

    void Look();  // call it before the player touches anything
    int Faults() const { return static_cast<int>(_faults.size()); }

private:
    static std::vector<std::string> FindFaults();

    PlayedGame& _game;
    const std::filesystem::path _pictures;
    const std::string _round;
    std::set<std::string> _seen, _faults;
};

}  // namespace ombrik
