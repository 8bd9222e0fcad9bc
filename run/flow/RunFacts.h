#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/names/ItemId.h"
#include "platform/data/Json.h"

namespace ombrik {

class GearGridController;

// A gear that stands on the board.
struct BoardGearFacts {
    int Number = 0;         // identifies it among all gears of the run
    ItemNames Id = NoItem;  // UNDEFINED if it has no definition
    double Power = 0;
    int MergeTier = 0;
    bool IsSpinner = false;
    bool IsConnected = false;                    // a spinner turns it, perhaps through other gears
    std::optional<float> ProductionRequirement;  // only for gears that release something
    std::optional<float> Production;             // only for gears that release troops: the present output
    float Multiplier = 1;
    float ProductionBonus = 0, ProductionPenalty = 0;
};

// Facts about the present run for analytics. The run fills them in when it is asked.
struct RunFacts {
    std::vector<BoardGearFacts> Board;
    std::string CustomLayout;  // of the board; usually empty
    int MacroLevel = 0;        // the player's level in this mode, from 0
    int FightIndex = 0;        // from 0
    double Coins = 0;
    Json ModeProperties;  // added by the mode to reports of its waves

    // About the latest fight.
    double TotalDamage = 0, DamagePerSecond = 0;
    float DelayBeforeAttack = 0;  // the mean, in seconds
    float FightDuration = 0;
    float TroopsSpawned = 0;
    int SpellsSpawned = 0;
    int PlayerHealthLost = 0;

    std::string Blessings;  // the active ones, by their names in analytics
};

RunFacts FactsOfRun();  // of the present run
std::vector<BoardGearFacts> FactsOfBoard(const GearGridController& board);

}  // namespace ombrik
