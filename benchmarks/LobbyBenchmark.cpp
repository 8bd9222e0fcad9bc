// What the pages of the lobby cost when they open, on an account that has all of them and a hundred gears.

#include <benchmark/benchmark.h>

#include "benchmarks/Lobby.h"
#include "modes/tower/TowerModeService.h"
#include "platform/core/Clock.h"

namespace ombrik {
namespace {

void EnterLateLobby() {
    constexpr std::int64_t day = 1'773'144'000;  // a day on which the tower is open
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(day); });
    EnterLobby(13, [] { FillCollection(100); });
    PassUntil([] { return GetTowerModeService()->IsActive(); });
    Pass(600);  // until the lobby has presented all news
}

// A frame of the home page on the largest screen, drawn without a graphics card. 60 frames a second allow 16 ms.
void HomeOnTheScreen(benchmark::State& state) {
    const NewInstallation installation;
    Display::Open({.Width = 1080, .Height = 2340, .IsHeadless = true});
    EnterLateLobby();
    for (auto _ : state) Engine::Step(1.0 / 60);
}
BENCHMARK(HomeOnTheScreen)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

// Goal: the tower's page takes at most twice as long as the deck.
void PageOpens(benchmark::State& state) {
    const NewInstallation installation;
    EnterLateLobby();
    const TabId page = state.range(0) == 0 ? TabId::Deck : TabId::TowerMode;
    double seconds = 0;
    for (auto _ : state) {
        const double start = CpuTime();
        GetOpenMainMenu()->SimulateClickOnTab(page, true);
        Engine::Step(1.0 / 60);
        seconds += CpuTime() - start;
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
        for (int frame = 0; frame < 30; ++frame) Engine::Step(1.0 / 60);
    }
    const double cost = seconds / static_cast<double>(state.iterations());
    static double costOfDeck = 0;
    if (page == TabId::Deck) costOfDeck = cost;
    state.counters["milliseconds"] = cost * 1000;
    if (costOfDeck > 0) state.counters["toOneOfDeck"] = cost / costOfDeck;
}
BENCHMARK(PageOpens)->ArgName("tower")->Arg(0)->Arg(1)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace ombrik
