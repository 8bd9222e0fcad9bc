#pragma once

#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// How a run went, from its first shop to its end screen.
struct RunReport {
    DESCRIBED_RECORD(RunReport)

    // An enemy that reached the player's castle.
    struct Crossing {
        DESCRIBED_RECORD(Crossing)
        std::string Kind;
        int Fight = 0;  // from 1
    };

    double EnemyPower = 1;  // what it was multiplied with
    bool IsWon = false;
    double Minutes = 0;
    int CoinsIn = 0, CoinsOut = 0, CoinsLeft = 0;
    int Rerolls = 0;
    int Health = 0;
    int Fights = 0;  // with the one that was lost
    double CombatSeconds = 0;
    double LongestGap = 0;  // seconds of a fight in which the field was empty and enemies were still to come
    int Shops = 0, ShopsWithPurchases = 0;           // something could be paid when they opened
    double BlueCoins = 0, GreenCoins = 0, Gems = 0;  // that the player takes home
    int SeasonXP = 0;
    std::vector<Crossing> Crossings;
    OrderedMap<std::string, double> Quests;  // what part of each quest of the game was done

    std::string Problem;  // what went wrong; empty for nothing
};

}  // namespace ombrik
