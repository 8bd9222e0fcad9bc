#pragma once

namespace ombrik {

class GearController;
class GearGridController;

// For gears that come to the board without the player's hand, such as all offers of a shop at once.
class GearArrival {
public:
    // Merges the gear with an equal one, or else puts it where the whole board produces most. Does nothing, and returns false,
    // if the next fight would harm it in every free place, or if there is none.
    static bool Settle(GearGridController& board, GearController& gear);
    // Rather in a bad place than nowhere.
    static bool SettleAnywhere(GearGridController& board, GearController& gear);
};

}  // namespace ombrik
