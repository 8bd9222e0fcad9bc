#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearGridController;
class GearPeg;

// How much all spawners would release per second if the gear stood on that peg, in exchange with a gear that
// is there now. This only computes: nothing on the board changes. Boosts count as they are now.
float ForecastProduction(const GearGridController& board, GearController& gear, const GearPeg& peg);

// Lets all spawners, the held one too, show what they would release then. Without a peg: what they do now.
void ShowForecast(const GearGridController& board, GearController& held, const Ref<GearPeg>& peg);

}  // namespace ombrik
