// The lobby's page of gears. With 3,000 gears a frame of scrolling may take 1.2 times as long as with 30. Opening and
// sorting look at each gear: 4 and 14 times as long, under a millisecond.

#include <benchmark/benchmark.h>

#include "benchmarks/Collector.h"
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSortingView.h"
#include "platform/content/Assets.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {
namespace {

class DeckPage : Collector {
public:
    explicit DeckPage(std::int64_t gears) : Collector(gears) {
        const auto parent = GetOpenMainMenu()->Owner()->Parent();
        Page = Instantiate(Assets::Load<SceneObject>("collection/DeckPage"), parent)
                   ->GetComponent<DeckBuildingScreen>();
        Page->Open();
        Deck = Page->ScreenSystem()->GetScreen<DeckScreen>();
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    }

    Ref<DeckBuildingScreen> Page;
    Ref<DeckScreen> Deck;
};

void DeckOpens(benchmark::State& state) {
    const DeckPage deck(state.range(0));
    for (auto _ : state) {
        deck.Page->Close();
        deck.Page->Open();
        Engine::Step(1.0 / 60);
    }
}
BENCHMARK(DeckOpens)->Arg(30)->Arg(3000)->Unit(benchmark::kMicrosecond);

void DeckScrolls(benchmark::State& state) {
    const DeckPage deck(state.range(0));
    const auto scroll = deck.Deck->ScrollRect();
    const float end = scroll->Content()->Height() - scroll->Viewport()->Height();
    float position = 0, step = 80;  // down and up again: as many new rows in a short list as in a long one
    for (auto _ : state) {
        if (position + step < 0 || position + step > end) step = -step;
        position += step;
        scroll->SetVerticalNormalizedPosition(1 - position / end);
        Engine::Step(1.0 / 60);
    }
}
BENCHMARK(DeckScrolls)->Arg(30)->Arg(3000)->Unit(benchmark::kMicrosecond);

void DeckSorts(benchmark::State& state) {
    const DeckPage deck(state.range(0));
    const auto button = deck.Deck->Owner()->FindBelow("SortBehaviour");
    for (auto _ : state) {
        EventSystem::Click(button);
        Engine::Step(1.0 / 60);
    }
}
BENCHMARK(DeckSorts)->Arg(30)->Arg(3000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
