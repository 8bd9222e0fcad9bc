#pragma once

#include <chrono>
#include <functional>

namespace ombrik {

// The thread on which the game runs: the one that started the program. Everything but the few classes that
// say so may be used on it alone; other threads hand their results over with Post.
class MainThread {
public:
    static bool IsCurrent();

    // Has the function called by the next RunPending. From any thread, also from the main one.
    static void Post(std::function<void()> code);

    // Calls what was posted before, in that order; what is posted meanwhile waits for the next time. Called
    // by the frame loop. An exception is logged, and the next function follows.
    static void RunPending();

    // Drops what was posted, uncalled: a new round begins. Work on other threads that began in an earlier one
    // concerns nobody any more.
    static void Clear();
    static int Round();

    // Sleeps until something is posted and tells whether something is. For tests and tools without a frame
    // loop.
    static bool WaitForPending(std::chrono::milliseconds atMost);
};

}  // namespace ombrik
