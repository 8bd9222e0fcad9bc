// The cost of a full board: one step of rotation, one change, and a minute of combat. Goals: on a board of 384 gears
// each one costs at most 1.5 times as much as on one of 24, and the small board runs at 600 times real time.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "battlefield/stage/GameStateManager.h"
#include "benchmarks/CpuTime.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/ScriptableGridData.h"
#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/MainThread.h"
#include "tests/IdleSpawner.h"

namespace ombrik {

namespace {

// A board without a battlefield, full of gears that all hang together.
class FullBoard {
public:
    explicit FullBoard(int gears) {
        Engine::Reset();
        Scenes::Load("Workshop");
        while (!GearGridController::Instance()) {
            MainThread::WaitForPending(std::chrono::milliseconds(1));
            Engine::Step(frame);
        }
        for (const char* name :
             {"Scenery", "Music", "Sides", "Taps", "Tray", "UI", "View", "Spawner", "Chapter"}) {
            for (const auto& root : Scenes::Active()->Roots()) {
                const auto found = root->Name() == name ? Ref(root.get()) : root->Find(name);
                if (found) Destroy(found);
            }
        }
        const int columns = gears == 24 ? 6 : gears == 96 ? 12 : 24;
        const auto data = Assets::Create<ScriptableGridData>();
        data->AllPegGears = Grid<PegGears>(columns, gears / columns);
        for (int i = 0; i < gears; ++i) {
            const int x = i % columns, y = i / columns;
            PegGears& cell = data->AllPegGears[{x, y}];
            cell.PegObject = Assets::Load<SceneObject>("board/Peg");
            if (x % 6 == 1 && y % 4 == 1)
                cell.Gear = ItemNames::GearDefaultSpinner;
            else if ((x + y) % 2)
                cell.Gear = ItemNames::GearProductionOne;
            else
                cell.GearObject = _spawner.get();
        }
        Board().SpawnGrid(*data);
        Assets::Destroy(data);
        for (int i = 0; i < 10; ++i) Engine::Step(frame);
    }
    ~FullBoard() { Engine::Reset(); }

    static GearGridController& Board() { return *GearGridController::Instance(); }

    static constexpr double frame = 1.0 / 60;

private:
    std::unique_ptr<SceneObject> _spawner = IdleSpawner::Template("GearCaveman");
};

// Reports the processor's time for one gear, and its ratio to that on the smallest board.
void Report(benchmark::State& state, double start, double& smallest) {
    const double one = 1e9 * (CpuTime() - start) / static_cast<double>(state.iterations() * state.range(0));
    if (state.range(0) == 24) smallest = smallest > 0 ? std::min(smallest, one) : one;
    state.counters["nanosecondsForOne"] = one;
    if (smallest > 0) state.counters["toOneAmong24"] = one / smallest;
}

void BoardStep(benchmark::State& state) {
    const FullBoard board(static_cast<int>(state.range(0)));
    // Rotates random gears: with a fixed one, the processor's branch prediction would favour small boards.
    auto pegs = FullBoard::Board().GetAllPegs();
    std::erase_if(
        pegs, [](const auto& peg) { return !peg->GearDisplay()->RotationModule().RotateWithNeighbors(); });
    Random random(1);
    const double start = CpuTime();
    for (auto _ : state) {
        const auto& peg = MiscUtility::GetRandom(pegs, random);
        benchmark::DoNotOptimize(FullBoard::Board().RotatePeg(*peg, peg, true));
    }
    static double smallest = 0;
    Report(state, start, smallest);
}

void BoardChange(benchmark::State& state) {
    const FullBoard board(static_cast<int>(state.range(0)));
    const auto gears = FullBoard::Board().GetAllGearsOnBoard();
    Engine::Step(0);  // the rotation since the last frame isn't measured
    const double start = CpuTime();
    for (auto _ : state) {
        GearGridController::BoardHasChanged();
        FullBoard::Board().GearChanged(nullptr);
        for (const auto& gear : gears) gear->LateUpdate();
    }
    static double smallest = 0;
    Report(state, start, smallest);
}

void BoardMinute(benchmark::State& state) {
    const FullBoard board(static_cast<int>(state.range(0)));
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const double start = CpuTime();
    for (auto _ : state) {
        for (int i = 0; i < 3600; ++i) Engine::Step(FullBoard::frame);
    }
    const double seconds = CpuTime() - start;
    int releases = 0;
    for (const auto& gear : FullBoard::Board().GetAllGearsOnBoard()) {
        if (const auto* spawner = gear->As<GearSpawnerController>()) releases += spawner->NumberOfReleases();
    }
    state.counters["releases"] = releases / static_cast<double>(state.iterations());
    state.counters["timesRealTime"] = 60 * static_cast<double>(state.iterations()) / seconds;
}

BENCHMARK(BoardStep)->Arg(24)->Arg(96)->Arg(384)->Unit(benchmark::kMicrosecond);
BENCHMARK(BoardChange)->Arg(24)->Arg(96)->Arg(384)->Unit(benchmark::kMicrosecond);
BENCHMARK(BoardMinute)->Arg(24)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace ombrik
