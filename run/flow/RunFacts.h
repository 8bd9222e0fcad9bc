#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/names/ItemNames.h"
#include "platform/data/Json.h"

namespace ombrik {

class GearGridController;

// A gear that stands on the board.
struct BoardGearFacts {
    int Number = 0;                       // tells it from all others of the run
    ItemNames Id = ItemNames::UNDEFINED;  // without a definition: UNDEFINED
    double Power = 0;
    int MergeTier = 0;
    bool IsSpinner = false;
    bool IsConnected = false;                    // a spinner turns it
    std::optional<float> ProductionRequirement;  // of one that spawns something
    std::optional<float> Production;             // of one that releases troops: its output now
    float Multiplier = 1;
    float ProductionBonus = 0, ProductionPenalty = 0;
};

// What analytics want to know of the run that is being played. The run fills it in when it is asked.
struct RunFacts {
    std::vector<BoardGearFacts> Board;
    std::string CustomLayout;  // of the board; usually empty
    int MacroLevel = 0;        // how far the player is in this mode, from 0
    int FightIndex = 0;        // from 0
    double Coins = 0;
    Json ModeProperties;  // what the mode adds to the reports of its waves

    // Of the fight that was fought last.
    double TotalDamage = 0, DamagePerSecond = 0;
    float DelayBeforeAttack = 0;  // the mean, in seconds
    float FightDuration = 0;
    float TroopsSpawned = 0;
    int SpellsSpawned = 0;
    int PlayerHealthLost = 0;

    std::string Blessings;  // the active ones, as analytics name them
};

RunFacts FactsOfRun();  // of the one that is being played
std::vector<BoardGearFacts> FactsOfBoard(const GearGridController& board);

}  // namespace ombrik
