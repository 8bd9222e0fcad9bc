#pragma once

#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearGridController;
class GearPeg;
class GearSpawnerController;
enum class PlacementResult;

// A spawner on its place, and how much it would release per second; if it is frozen, once it has thawed.
struct SpawnerForecast {
    GearSpawnerController& Spawner;
    GearPeg& Peg;
    float Production;
};
// All spawners if the gear stood on that peg, in exchange with a gear that is there now. This only computes: nothing on the
// board changes.
std::vector<SpawnerForecast> ForecastSpawners(const GearGridController& board, GearController& gear,
                                              const GearPeg& peg);

// Shows what dropping the held gear on that peg would do: each spawner, the held one too, what it would release then, and
// above the hand by how much the whole board would rise or fall. Without a peg the gear would leave the board. A drop that
// does nothing (`Error`) ends it.
void ShowForecast(const GearGridController& board, GearController& held, PlacementResult drop,
                  const Ref<GearPeg>& peg);
// Meanwhile spawners keep the numbers that they had, with which forecasts are compared: gears that help their neighbours do
// so already where they hover.
bool IsGearInHand();

}  // namespace ombrik
