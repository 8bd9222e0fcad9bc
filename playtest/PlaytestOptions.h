#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "playtest/PlayedGame.h"
#include "playtest/players/Player.h"

namespace ombrik {

// What the command line asks for.
struct PlaytestOptions {
    // Raises an Error that explains them all.
    static PlaytestOptions Read(int count, char** values);

    PlayedGame::Settings ForGame() const;
    // The options that every run of this call needs, to repeat one.
    std::string Repeated() const;

    int FirstLevel = 1, LastLevel = 3;
    std::string Boss;      // whose levels they are, or "all"; empty for the campaign
    bool IsTower = false;  // or the ways between the checkpoints of the tower
    int Runs = 5, FirstRun = 1;
    std::vector<PlayerSkill> Skills{PlayerSkill::plain};
    int Seed = 1;
    bool IsCareer = false, IsMonth = false;
    int Days = 30;                          // of that month
    bool HasPerks = true;                   // in the tower
    double Power = 1;                       // of that which bosses and the tower ask for
    double Fit = 0;                         // enemies up to so many times stronger and weaker; 0 for none
    int Kills = 0, Pulls = 0, Fingers = 0;  // how many games or players of that sort
    std::string Walk;                       // "lobby" or "newcomer"; empty for none
    std::vector<std::string> Languages;     // of that walk; empty for its own choice
    std::vector<std::string> Stops;         // of that walk; empty for all
    std::vector<int> Untaught;              // levels won by players who never had a lesson; empty for none
    std::string Account;                    // "rich" or a number of levels; empty for none
    std::filesystem::path Data;             // where that account goes
    std::filesystem::path Pictures;         // a folder for them; empty for none
    std::filesystem::path Sound;            // a folder for recordings; empty for none
    std::string Sdk;                        // a file with the manners of ads and purchases; empty for none
    std::vector<std::string> With;          // what players have besides their decks: see Powers
    std::string Remote;                     // a file with remote values; empty for none
    int Width = 720, Height = 1280;
};

}  // namespace ombrik
