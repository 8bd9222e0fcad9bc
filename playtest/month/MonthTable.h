#pragma once

#include <vector>

#include "playtest/month/MonthDiary.h"

namespace ombrik {

// Prints means of all players for each day: level, minutes, and the currencies that came in and went out, with the
// reasons. Then it prints when each errand was first done.
void PrintMonth(const std::vector<MonthDiary>& players);

}  // namespace ombrik
