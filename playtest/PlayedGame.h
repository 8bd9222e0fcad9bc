#pragma once

#include <filesystem>

#include "playtest/Hand.h"
#include "playtest/Witness.h"

namespace ombrik {

// The game as its players have it, without a display: it begins in `Boot`, and somebody's hand plays it. The same account, the
// same seed and the same touches give the same run. One for each process.
class PlayedGame {
public:
    PlayedGame(const std::filesystem::path& dataFolder, int seed);

    ombrik::Hand Hand;
    ombrik::Witness Witness;

private:
    void Step();
};

}  // namespace ombrik
