#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Players of new accounts who come several times a day, for `Days` days. Between the visits time passes, and some of their games
// are killed. Each start has to find what they had, nothing may stay closed, and no button may do nothing. Prints what each day
// has brought, and returns the program's exit code.
int PlayMonth(const PlaytestOptions& options);

}  // namespace ombrik
