#pragma once

#include <vector>

namespace ombrik {

// For what the tickets of a game mode are sold, in gems.
struct ITicketShopConfig {
    std::vector<int> TicketPrices;         // of each pack
    std::vector<int> TicketsTransactions;  // tickets in it
    int TicketsAvailableToday = 0;         // so many may be bought in a day
};

}  // namespace ombrik
