#pragma once

#include <vector>

#include "playtest/levels/RunReport.h"

namespace ombrik {

// Prints what each card of drawn decks was worth: the points by which the share of won runs is higher with it than
// without it, and the standard error of that.
void PrintCards(const std::vector<RunReport>& runs);

}  // namespace ombrik
