#pragma once

#include <string>
#include <vector>

#include "framework/tabs/TabsController.h"

namespace ombrik {

// What players see on a page of the lobby, and what comes of each touch. The account is "rich" or a number of won levels.
std::string TellPage(const std::string& account, TabId page);

// The same for somebody who has no money and a free place in his deck, and who changes his mind whenever the store asks him.
std::string TellPoorPlayer(const std::string& account, const std::vector<TabId>& pages);

// The same for a minor, who is offered no chance.
std::string TellMinor();

// Home and shop while the store sells nothing.
std::string TellClosedStore();

// The pages of the tower and the bosses for somebody who has won some of their rewards.
std::string TellHalfWay();

// What is left to see, and to do, for a player who has reached nearly everything.
std::string TellFinishedGame();

// What changes before the eyes of somebody who leaves the game open for a day, and until the season ends.
std::string TellWaits();

// Rough pictures of the lobby's pages and popups.
std::string TellPictures();
// For each rarity a gear's large card, and its summon: the portal, and two cards before and after they are turned over.
std::string TellRarities();

// What players own after so many levels, once they have spent what these have paid.
std::string TellGrowth();

// What is new at home and in the shop on later days, for a player who comes each day, plays and takes what is free.
std::string TellDays();

}  // namespace ombrik
