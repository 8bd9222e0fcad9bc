#pragma once

#include <functional>
#include <limits>

#include "platform/core/Event.h"

namespace ombrik {

// One frame after the other, in this order: input; first frames; fixed steps, each with physics; updates; routines; tasks;
// first frames of what was made since; animations and tweens; late updates; layout; drawing; waits for the end of the
// frame; destructions. The program steps it in real time, a test by hand with the times it chooses.
class Engine {
public:
    // After a halt longer than `longest` seconds the game goes on where it was instead of jumping.
    static void Step(double seconds, double longest = std::numeric_limits<double>::infinity());

    // The application goes to the background or comes back, or the system is short of memory.
    static void SetPaused(bool isPaused);
    static bool IsPaused();
    static Event<>& LowMemory();
    // Asks the program to end after this frame. `Quitting` is raised once, when it does.
    static void Quit();
    static bool IsQuitting();
    static Event<>& Quitting();
    // For the program: raises Quitting and destroys everything. Tasks that begin meanwhile, such as those that
    // save, may take up to so many seconds of real time; all others stand still.
    static void End(double atMost = 5);

    // Forgets everything that happened since the program start: scenes, tasks, routines, times, and whatever
    // classes registered with a ResetHook. For the start of each test.
    static void Reset();
};

enum class FramePhase { Input, Physics, Animation, Layout, Drawing };

// Joins a facility to the frame loop, as a static object of its source file. Lower numbers come first.
class FrameHook {
public:
    FrameHook(FramePhase phase, int order, std::function<void()> function);
};

// Brings class-wide state back to how the program starts, as a static object of its source file.
class ResetHook {
public:
    explicit ResetHook(std::function<void()> function);
};

}  // namespace ombrik
