#pragma once

#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// The report of one run, from its first shop to its end screen.
struct RunReport {
    DESCRIBED_RECORD(RunReport)

    // An enemy that reached the player's castle.
    struct Crossing {
        DESCRIBED_RECORD(Crossing)
        std::string Kind;
        int Fight = 0;  // from 1
    };

    // How long a keep, mini-boss or boss stood; also the last fight of each run, if nothing stands there.
    struct Finale {
        DESCRIBED_RECORD(Finale)
        int Fight = 0;        // from 1
        double Seconds = 0;   // from the start of the combat until it was won
        double Came = 1;      // the share of the fight's enemies that had come by then; 1 in endless fights
        double Deserted = 0;  // seconds without any enemy but the keep, mini-boss or boss itself
    };

    int Level = 1;          // as PlaytestOptions::Levels count
    double EnemyPower = 1;  // multiplies the power of the campaign's enemies
    double Deck = 0;        // its power when the run began
    bool IsWon = false;
    double Minutes = 0;
    int CoinsIn = 0, CoinsOut = 0, CoinsLeft = 0;
    int Rerolls = 0;
    int Health = 0;
    int Fights = 0;                    // includes a lost one
    int FightCount = 0;                // of the whole run
    std::vector<double> FightSeconds;  // of each fight, the lost one too
    double LongestGap = 0;  // most seconds without an enemy on the field while some were still to come
    int Shops = 0, ShopsWithPurchases = 0;  // ShopsWithPurchases: those that opened with an affordable offer
    double BlueCoins = 0, GreenCoins = 0, Gems = 0;  // paid at the end of the run
    int SeasonXP = 0;
    std::vector<Crossing> Crossings;
    std::vector<Finale> Finales;             // those that were won
    std::vector<std::string> Cards;          // of a drawn deck
    OrderedMap<std::string, double> Quests;  // the completed part of each quest

    std::string Problem;  // what went wrong; empty if nothing did
};

}  // namespace ombrik
