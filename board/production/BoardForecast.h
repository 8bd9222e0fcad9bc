#pragma once

#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearGridController;
class GearPeg;
class GearSpawnerController;
enum class PlacementResult;

// How much all spawners would release per second if the gear stood on that peg, in exchange with a gear that
// is there now. This only computes: nothing on the board changes.
float ForecastProduction(const GearGridController& board, GearController& gear, const GearPeg& peg);
// The same for a gear that merges with that one.
float ForecastMerge(const GearGridController& board, GearController& gear, const GearController& target);

// A spawner on its place after such an exchange. If it is frozen, it would release that once it has thawed.
struct SpawnerForecast {
    GearSpawnerController& Spawner;
    GearPeg& Peg;
    float Production;
};
std::vector<SpawnerForecast> ForecastSpawners(const GearGridController& board, GearController& gear,
                                              const GearPeg& peg);

// Shows what dropping the held gear on that peg would do: each spawner, the held one too, what it would release then, and
// above the hand by how much the whole board would rise or fall. Without a peg the gear would leave the board. A drop that
// does nothing (`Error`) ends it.
void ShowForecast(const GearGridController& board, GearController& held, PlacementResult drop,
                  const Ref<GearPeg>& peg);

}  // namespace ombrik
