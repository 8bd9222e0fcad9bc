/*
 * Plays battles in steps of fixed length, spread over worker processes, and returns one result for
 * each fight, in the order of the fights. The workers of PlayAll draw the next index from a
 * counter in shared memory and write the result beside it, so a crash costs a single fight. In a
 * worker, Play sets up the battlefield, steps the engine until BattleTrial names an outcome, and
 * then looks for reasons to call the fight wrong. A worker plays many fights with the same engine,
 * which is why Prepare resets it each time.
 */
#include "tools/fights/Fight.h"

#include <fmt/format.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <new>
#include <thread>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "debug/scenes/BattleTrial.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/sequences/SequenceService.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/motion/TweenState.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "trials/ChildProcess.h"

namespace ombrik {
namespace {

// The game time of a step, however long the step really takes. 60 steps are one second.
constexpr double Frame = 1.0 / 60;

bool IsReady() {
    const auto context = BaseGameContext::Instance().As<BattleContext>();
    return context && context->IsReady();
}

double HealthOf(bool isAlly) {
    double health = 0;
    for (const auto& troop : TroopHelper::GetAllyTroops(isAlly))
        if (troop && troop->IsAlive()) health += troop->HealthController->Health();
    return health;
}

// A number that changes whenever somebody moves or is hurt.
double Trace() {
    double trace = 0;
    for (const bool isAlly : {true, false}) {
        for (const auto& troop : TroopHelper::GetAllyTroops(isAlly)) {
            if (troop) trace += troop->Owner()->Position().X * 31 + troop->HealthController->Health();
        }
    }
    return trace;
}

// Without anybody who can walk, only dummies and buildings are left, and the fight may never end.
bool CanSomebodyWalk() {
    for (const bool isAlly : {true, false}) {
        for (const auto& troop : TroopHelper::GetAllyTroops(isAlly))
            if (troop && troop->IsAlive() && troop->MovementController) return true;
    }
    return false;
}

// Creates the battlefield with both armies.
void Prepare(const Fight& fight) {
    Engine::Reset();
    Display::SetSize(1280, 720);
    BattleTrial::Prepare({BattleText::Parse(fight.Text), fight.Seed, fight.LongestTime});
    const auto loading = Scenes::Load("Battle");
    // An outcome ends the waiting, too. Play then skips the rules and its own loop.
    while (!IsReady() && BattleTrial::Outcome().empty()) {
        Engine::Step(Frame);
        if (loading->IsDone()) loading->Done().Result();  // raises the error that prevents the battle
    }
}

// Counts what still runs after all units have been removed: tweens, and 1 if there are skills.
std::size_t CountLeftovers() {
    for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
    GameStateManager::Instance()->SetGameState(GameState::Store);
    // Ten seconds, in which effects may still end by themselves. What runs after that counts as
    // left over.
    for (int frame = 0; frame < 10 * 60; ++frame) Engine::Step(Frame);
    return TweenState::Running().size() + GetSequenceService()->HasRunningSequences();
}

Result Play(const Fight& fight) {
    // Begins before Prepare, so that errors during loading make the fight wrong, too.
    LogCapture log;
    Prepare(fight);
    if (fight.Rules && IsReady()) {
        const auto config = GetRemoteConfiguration<TargetingConfig>();
        config->UnitTargetingMode = UnitTargetingMode::IDEAL;
        config->SpellTargetingMode = *fight.Rules;
        config->IsOverkillAvoidanceEnabled = true;
    }
    double atStart = 0, trace = 0;
    int stillFrames = 0;
    while (BattleTrial::Outcome().empty()) {
        Engine::Step(Frame);
        // Stays 0 until the first frame in which units have health, and then keeps their total.
        if (atStart == 0) atStart = HealthOf(true) + HealthOf(false);
        const double now = Trace();
        // Each change sets the count back to 0, so in the end it tells how long the last
        // standstill was. Only more than 1200 frames, or 20 seconds, are a problem.
        stillFrames = now == trace ? stillFrames + 1 : 0;
        trace = now;
    }
    // Has to be read before CountLeftovers, which removes all units.
    const double allies = HealthOf(true), enemies = HealthOf(false);
    // With 1200 health at the start, allies who keep 300 have a margin of 0.25, and enemies who
    // keep 300 one of -0.25. The lower limit of 1 prevents a division by zero if no unit ever had
    // health.
    Result result{.State = Result::Fought,
                  .IsWon = BattleTrial::Outcome().starts_with("Allies"),
                  .IsDrawn = BattleTrial::Outcome().starts_with("Nobody"),
                  .Margin = static_cast<float>((allies - enemies) / std::max(atStart, 1.0))};
    // Holds only the first problem found. Later checks are skipped once there is one.
    std::string problem;
    for (const LogEntry& entry : log.Entries()) {
        if (entry.Level >= LogLevel::Error && problem.empty()) problem = entry.Message;
    }
    if (problem.empty() && stillFrames > 20 * 60 && CanSomebodyWalk())
        problem = "nobody moves any more: " + BattleTrial::Outcome();
    if (problem.empty() && fight.LooksForLeftovers) {
        if (const auto left = CountLeftovers(); left > 0)
            problem = fmt::format("{} things run on when all is over", left);
    }
    if (!problem.empty()) {
        fmt::print("--battle \"{}\" --seed {}: {}\n", fight.Text, fight.Seed, problem);
        std::fflush(stdout);
        result.State = Result::Wrong;
    }
    return result;
}

}  // namespace

std::vector<Result> PlayAll(const std::vector<Fight>& fights) {
    struct Board {
        std::atomic<std::size_t> Next = 0;
    };
    // The counter comes first, then one Result for each fight. It also keeps the size above 0 when
    // there are no fights, as mmap refuses an empty mapping.
    const std::size_t size = sizeof(Board) + fights.size() * sizeof(Result);
    void* shared = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) throw Error("There is no memory left.");
    auto* board = new (shared) Board;
    // New anonymous memory is filled with zeros, which reads as NotFought. Result must stay free
    // of strings and pointers, since those would refer to the memory of one worker.
    auto* results = reinterpret_cast<Result*>(board + 1);
    const auto start = [&] {
        // Otherwise the child would inherit the buffered text and print it a second time.
        std::fflush(stdout);
        if (Fork() != 0) return;
        for (std::size_t i; (i = board->Next++) < fights.size();) {
            // Marks the fight before it begins. If the process dies, the mark stays, and the
            // parent knows which fight crashed.
            results[i].State = Result::Fighting;
            try {
                results[i] = Play(fights[i]);
            } catch (const std::exception& error) {  // such as invalid content
                fmt::print("--battle \"{}\" --seed {}: {}\n", fights[i].Text, fights[i].Seed, error.what());
                results[i].State = Result::Wrong;
            }
        }
        std::fflush(stdout);
        // Leaves without the destructors and exit handlers that belong to the parent. It doesn't
        // flush either, hence the line before.
        _exit(0);
    };
    // hardware_concurrency may return 0 if it doesn't know the number.
    for (unsigned worker = std::max(1u, std::thread::hardware_concurrency()); worker > 0; --worker) start();
    for (int status; ::wait(&status) > 0;) {
        // Replaces a worker that crashed. The counter has already passed the fatal fight, so the
        // new worker goes on with the next one.
        if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) start();
    }
    // Copied before munmap, after which the shared results can't be read any more.
    std::vector<Result> all(results, results + fights.size());
    munmap(shared, size);
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (all[i].State != Result::Fighting) continue;
        fmt::print("--battle \"{}\" --seed {}: it crashed\n", fights[i].Text, fights[i].Seed);
        all[i].State = Result::Wrong;
    }
    return all;
}

}  // namespace ombrik
