#pragma once

#include <functional>

namespace ombrik {

// Runs each job in a process of its own, as many at a time as there are processors. An error that ends a job is
// printed. `ended` is called after each job; if it returns false, the other jobs are killed.
void RunInProcesses(int count, const std::function<void(int job)>& run,
                    const std::function<bool(int job, bool hasSucceeded)>& ended);

}  // namespace ombrik
