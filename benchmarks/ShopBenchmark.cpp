// A frame of the open shop, with its forty cards, may take 1.5 times as long as one of the summon page.

#include <benchmark/benchmark.h>

#include "benchmarks/Lobby.h"

namespace ombrik {
namespace {

void OpenShop(benchmark::State& state) {
    const NewInstallation installation;
    Display::Open({.IsHeadless = true});
    EnterLobby();
    const auto secondsOn = [&](TabId tab) {
        GetOpenMainMenu()->TabsController()->UnlockTab(tab);
        GetOpenMainMenu()->SimulateClickOnTab(tab, true);
        Pass(60);
        if (GetOpenMainMenu()->CurrentTab() != tab) state.SkipWithError("A page doesn't open.");
        return SecondsFor(60);
    };
    double shop = 0, summon = 0;
    for (auto _ : state) {
        shop += secondsOn(TabId::IAPShop);
        summon += secondsOn(TabId::Gacha);
    }
    state.counters["toOneOfTheSummonPage"] = shop / summon;
}
BENCHMARK(OpenShop)->Unit(benchmark::kMillisecond)->Iterations(15);

}  // namespace
}  // namespace ombrik
