#pragma once

#include <functional>

namespace ombrik {

// Runs each job in a process of its own, as many at a time as there are processors. `ended` hears of each as soon as it has
// ended, and whether it did so by itself and without an error, which is printed; once it returns false, the others are killed.
void RunInProcesses(int count, const std::function<void(int job)>& run,
                    const std::function<bool(int job, bool hasSucceeded)>& ended);

}  // namespace ombrik
