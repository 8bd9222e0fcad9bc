#pragma once

#include <string>

#include "platform/data/Described.h"
#include "platform/data/Json.h"

namespace ombrik {

// The campaign's boards come again and again. How strong their enemies are is written for two rounds; the game asks for a
// table of all levels, so the later rounds are added here: the second one again and again, for players who have grown.
struct LaterRounds {
    DESCRIBED_RECORD(LaterRounds)

    // Extends the tables of the campaign's difficulty, unless they are as long already.
    void AddTo(Json& remoteItems) const;

    int Boards = 0;  // the levels of a round
    // Lines through "level index:value", the last one for the last level of all: the power that decks should have, and a
    // factor for the enemies.
    std::string DeckPower, EnemyPower;
};

}  // namespace ombrik
