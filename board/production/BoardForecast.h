#pragma once

namespace ombrik {

class GearController;
class GearGridController;
class GearPeg;

// Releases per second of all spawners if the gear stood on that peg, and whoever stands there in its place. Changes nothing,
// raises no event. What boosts give stays as it is now.
float ForecastProduction(const GearGridController& board, const GearController& gear, const GearPeg& peg);

}  // namespace ombrik
