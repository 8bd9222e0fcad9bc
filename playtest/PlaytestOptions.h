#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"
#include "playtest/players/Player.h"

namespace ombrik {

// The options of the command line.
struct PlaytestOptions {
    // Raises an Error that says what is wrong with an option. Nothing if all of them were only to be listed.
    static std::optional<PlaytestOptions> Read(int count, char** values);

    PlayedGame::Settings ForGame() const;
    // The options that a command needs to repeat one of these runs.
    std::string Repeated() const;

    std::vector<int> Levels{1, 2, 3};  // in their order
    std::string Boss;                  // whose levels are played, or "all"; empty for the campaign
    bool IsTower = false;              // the ways between the tower's checkpoints are played
    int Runs = 5, FirstRun = 1;
    std::vector<PlayerSkill> Skills{PlayerSkill::plain};
    int Seed = 1;
    bool IsCareer = false, IsMonth = false;
    int Days = 30;              // length of --month
    bool HasPerks = true;       // whether players take perks in the tower
    double Enemies = 1;         // multiplies the enemies' power
    std::string Favourite;      // the perks that they take before all others; empty for none
    int Upgrades = 0;           // for the pay of so many victories, made right before a run begins
    double Power = 1;           // multiplies the power that bosses and the tower require
    bool ShowsFinales = false;  // prints only how long keeps and bosses stood
    double Fit = 0;             // enemies are up to so many times stronger and weaker; 0: not fitted
    int Kills = 0, Pulls = 0, Fingers = 0;  // numbers of killed games, summons and hasty players; 0: none
    std::string Walk;  // "lobby", "newcomer", "ads", "debug", "edges", "resume" or "seen"; empty for none
    std::vector<std::string> Languages;  // empty: the walk's own choice
    std::vector<std::string> Stops;      // of the walk; empty for all
    std::vector<int> Untaught;   // numbers of won levels, for players who never had a lesson; empty for none
    std::string Account;         // the account to make: "rich" or a number of won levels; empty for none
    std::filesystem::path Data;  // the folder of that account
    std::filesystem::path Pictures;  // a folder; empty: no pictures are taken
    std::filesystem::path Sound;     // a folder; empty: no sound is recorded
    std::string Sdk;                 // a file with settings of ads and purchases; empty for none
    std::vector<std::string> With;   // what players have besides their decks, see Powers
    std::vector<std::string> Cards;  // from which decks are drawn, see Cards; empty: players have their own
    bool AreAnswered = false;        // whether enemies answer to the power of these decks
    std::string Remote;              // a file with remote values; empty for none
    int Width = 720, Height = 1280;
};

}  // namespace ombrik
