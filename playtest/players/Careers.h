#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Plays whole careers: from a new account through wins and losses, with the pay spent in between, until every level has been
// won and the campaign begins anew. Prints how many tries each level took. Returns the program's exit code.
int PlayCareers(const PlaytestOptions& options);

}  // namespace ombrik
