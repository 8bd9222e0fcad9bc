#pragma once

#include <vector>

namespace ombrik {

// The packs of tickets for a game mode, which are sold for gems.
struct ITicketShopConfig {
    std::vector<int> TicketPrices;         // of each pack, in gems
    std::vector<int> TicketsTransactions;  // tickets in it
    int TicketsAvailableToday = 0;         // how many can be bought in one day
};

}  // namespace ombrik
