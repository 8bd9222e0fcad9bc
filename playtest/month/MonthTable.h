#pragma once

#include <vector>

#include "playtest/month/MonthDiary.h"

namespace ombrik {

// Day by day, in the mean of all players: level, minutes, what came in and went out of each currency, and what for. Then when
// each errand was first done.
void PrintMonth(const std::vector<MonthDiary>& players);

}  // namespace ombrik
