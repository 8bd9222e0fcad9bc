#include <benchmark/benchmark.h>

#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {
namespace {

// A frame in which that many objects move. 5,000 are more than the busiest battle has.
void RunningTweens(benchmark::State& state) {
    Engine::Reset();
    for (int i = 0; i < state.range(0); ++i) {
        Tween::LocalMove(SceneObject::Create("Thing"), {1, 2, 3}, 1).SetLoops(-1, LoopType::Yoyo);
    }
    for (auto _ : state) Engine::Step(0.01);
    state.SetComplexityN(state.range(0));
    Engine::Reset();
}
BENCHMARK(RunningTweens)
    ->Arg(500)
    ->Arg(5000)
    ->Arg(50000)
    ->Complexity(benchmark::oN)
    ->Unit(benchmark::kMicrosecond);

// The cost of creating and ending a tween.
void NewTweens(benchmark::State& state) {
    Engine::Reset();
    const auto thing = SceneObject::Create("Thing");
    for (auto _ : state) {
        for (int i = 0; i < 100; ++i) Tween::Scale(thing, 2, 0.01f).SetEase(Ease::OutBack).SetId("pulse");
        Engine::Step(0.01);
    }
    state.SetItemsProcessed(state.iterations() * 100);
    Engine::Reset();
}
BENCHMARK(NewTweens)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
