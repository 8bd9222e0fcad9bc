#pragma once

namespace ombrik {

class GearController;
class GearGridController;
class GearPeg;

// Releases per second of all spawners if the gear stood on that peg. A gear that is there now would change
// places with it. Changes nothing and raises no event. What boosts give is taken as it is now.
float ForecastProduction(const GearGridController& board, const GearController& gear, const GearPeg& peg);

}  // namespace ombrik
