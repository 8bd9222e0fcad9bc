#include "platform/scene/Engine.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <utility>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/core/GameStep.h"
#include "platform/core/Log.h"
#include "platform/core/Task.h"
#include "platform/scene/Routine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneTree.h"
#include "platform/scene/ScreenFrame.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

struct Hook {
    int Order;
    std::function<void()> Function;
};

// Hooks register before main, from any source file: the lists have to be there first.
std::vector<Hook>& HooksOf(FramePhase phase) {
    static std::array<std::vector<Hook>, 5> hooks;
    return hooks[static_cast<std::size_t>(phase)];
}

std::vector<std::function<void()>>& ResetHooks() {
    static std::vector<std::function<void()>> hooks;
    return hooks;
}

void Run(FramePhase phase) {
    for (const Hook& hook : HooksOf(phase)) Guarded("the frame loop", hook.Function);
}

struct State {
    Event<> LowMemory;
    Event<> Quitting;
    double UnsteppedTime = 0;  // game time that the fixed steps have not reached yet
    bool IsPaused = false;
    bool IsQuitting = false;
    bool IsCatchingUp = false;
};

State& Current() {
    static State state;
    return state;
}

void RunFixedSteps() {
    // They keep up with game time in frames of up to a second. After a longer halt the game slows down instead of falling
    // further behind.
    constexpr double longest = 1;
    double& time = Current().UnsteppedTime;
    time = std::min(time + Clock::DeltaTime(), longest);
    while (time >= Clock::FixedDeltaTime()) {
        time -= Clock::FixedDeltaTime();
        SceneTree::RunFixedUpdates();
        Run(FramePhase::Physics);
        Routines::Step(RoutineWait::Kind::FixedStep);
    }
}

using Watch = std::chrono::steady_clock;

// Runs only tasks until those that begin in `code` are done. False if that takes longer.
bool FinishTasksOf(const std::function<void()>& code,
                   std::chrono::time_point<Watch, std::chrono::duration<double>> end) {
    const tasks::Group group(code);
    tasks::ReleaseWork();
    auto last = Watch::now();
    while (!group.IsDone()) {
        const auto now = Watch::now();
        if (now >= end) return false;
        Clock::BeginFrame(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        MainThread::RunPending();
        tasks::RunWaits();
        if (!group.IsDone()) MainThread::WaitForPending(std::chrono::milliseconds(5));
    }
    return true;
}

void RunFrame() {
    Run(FramePhase::Input);
    SceneTree::RunFirstFrames();
    RunFixedSteps();
    SceneTree::RunUpdates();
    Routines::Step(RoutineWait::Kind::Frame);
    MainThread::RunPending();
    tasks::RunWaits();
    SceneTree::RunFirstFrames();  // whatever has been made since then is complete when it is drawn
    Run(FramePhase::Animation);
    SceneTree::RunLateUpdates();
    Run(FramePhase::Layout);
    if (!Current().IsCatchingUp) Run(FramePhase::Drawing);
    Routines::Step(RoutineWait::Kind::EndOfFrame);
    SceneTree::RunDestructions();
}

}  // namespace

void Engine::Step(double seconds, double longest) {
    Clock::BeginFrame(seconds, longest);
    RunFrame();
}

void ScreenFrame::Step(double seconds, double longest) {
    // Frames that are hardly longer than a step aren't worth two.
    constexpr double step = 1.0 / 30, tolerance = 0.1;
    double rest = std::min(seconds, longest);
    const auto stepsLeft = [&] { return std::ceil(rest * Clock::TimeScale() / step - tolerance); };
    Current().IsCatchingUp = true;
    for (double steps = stepsLeft(); steps > 1; steps = stepsLeft()) {
        const double part = rest / steps;
        rest -= part;
        BeginGameStep(part);
        RunFrame();
    }
    Current().IsCatchingUp = false;
    Engine::Step(seconds, rest);
}

bool ScreenFrame::IsCatchingUp() { return Current().IsCatchingUp; }

void Engine::SetPaused(bool isPaused) {
    if (isPaused == Current().IsPaused) return;
    Current().IsPaused = isPaused;
    // The system may let the game stand still after this call. What begins in it may end first, if it is quick.
    const std::chrono::seconds longest{isPaused ? 2 : 0};
    FinishTasksOf([=] { SceneTree::NotifyPause(isPaused); }, Watch::now() + longest);
    if (isPaused) Preferences::Flush();
}

bool Engine::IsPaused() { return Current().IsPaused; }
Event<>& Engine::LowMemory() { return Current().LowMemory; }
void Engine::Quit() { Current().IsQuitting = true; }
bool Engine::IsQuitting() { return Current().IsQuitting; }
Event<>& Engine::Quitting() { return Current().Quitting; }

void Engine::End(double atMost) {
    Current().IsQuitting = true;
    Clock::SetTimeScale(1);  // a paused game ends too
    const auto end = Watch::now() + std::chrono::duration<double>(atMost);
    const bool isSaved = FinishTasksOf([] { Current().Quitting.RaiseGuarded("Engine.Quitting"); }, end);
    if (!FinishTasksOf(&Scenes::Reset, end) || !isSaved)
        Log::Error("The game ends before all of its last work is done.");
    Reset();
    Preferences::Flush();
}

void Engine::Reset() {
    Scenes::Reset();
    Routines::Reset();
    tasks::ResetWaits();
    SceneTree::Reset();
    Clock::Reset();
    Current() = State();
    for (const auto& hook : ResetHooks()) hook();
    MainThread::Clear();
}

FrameHook::FrameHook(FramePhase phase, int order, std::function<void()> function) {
    auto& hooks = HooksOf(phase);
    const auto place = std::ranges::upper_bound(hooks, order, {}, &Hook::Order);
    hooks.insert(place, {order, std::move(function)});
}

ResetHook::ResetHook(std::function<void()> function) { ResetHooks().push_back(std::move(function)); }

}  // namespace ombrik
