#pragma once

#include <functional>
#include <string>

namespace ombrik {

// Loads all content, so that the processes find it in memory: they are forks of this one. Raises the first mistake.
void ReadContent();

// Runs each job in a process of its own, as many at a time as there are processors. An error, a crash or a hang that ends a
// job is printed. `ended` is called after each job; if it returns false, the other jobs are killed.
void RunInProcesses(int count, const std::function<void(int job)>& run,
                    const std::function<bool(int job, bool hasSucceeded)>& ended);

// A single job; returns whether it has succeeded. A process can only have one game, so whatever needs one more plays it
// here.
bool RunInProcess(const std::function<void()>& run);

// Plays on in a process of its own, and returns what `play` says there. The game here stays as it was, so that a moment can be
// played on in several ways. Not for games with races, whose threads would stay here. Raises the error that ends `play`.
std::string PlayOn(const std::function<std::string()>& play);

}  // namespace ombrik
