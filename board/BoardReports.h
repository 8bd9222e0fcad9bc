#pragma once

#include <string>

#include "platform/core/Announcement.h"

namespace ombrik {

class GearGridController;

// What happens on the board, for the analytics of a run.
struct BoardReports {
    static inline Announcement<const GearGridController&> Built;
    static inline Announcement<> StoneMined;
    static inline Announcement<> GearBought;  // whatever its price was
    // Coins that were paid for a gear, or that it brought: how many, for which gear, and its kind.
    static inline Announcement<int, const std::string&, const std::string&> CoinsPaid;
    static inline Announcement<int, const std::string&> GearSold;
};

}  // namespace ombrik
