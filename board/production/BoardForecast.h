#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearGridController;
class GearPeg;

// Releases per second of all spawners if the gear stood on that peg. A gear that is there now would change
// places with it. Changes nothing and raises no event. What boosts give is taken as it is now.
float ForecastProduction(const GearGridController& board, GearController& gear, const GearPeg& peg);

// Lets each spawner show what it would release then, the held gear too. Without a peg they show what they release now.
void ShowForecast(const GearGridController& board, GearController& held, const Ref<GearPeg>& peg);

}  // namespace ombrik
