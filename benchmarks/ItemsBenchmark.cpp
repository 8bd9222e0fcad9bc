// What it costs to own much. With 3,000 gears, loading and a coin that arrives may take 12 times as long as with 300, and
// an idle frame as long as with 30. A question for damage may take 3 times as long as its bare formula.

#include <benchmark/benchmark.h>

#include "benchmarks/Collector.h"
#include "common/names/ItemNames.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "platform/data/Numbers.h"

namespace ombrik {
namespace {

void ItemsLoad(benchmark::State& state) {
    const Collector collector(state.range(0));
    for (auto _ : state) Collector::Load();
}
BENCHMARK(ItemsLoad)->Arg(300)->Arg(3000);

void ItemsCoinArrives(benchmark::State& state) {
    const Collector collector(state.range(0));
    for (auto _ : state) GetWallet()->Add(ItemNames::BlueCoins, 1);
}
BENCHMARK(ItemsCoinArrives)->Arg(300)->Arg(3000);

void ItemsIdleFrame(benchmark::State& state) {
    const Collector collector(state.range(0));
    for (auto _ : state) Engine::Step(1.0 / 60);
}
BENCHMARK(ItemsIdleFrame)->Arg(30)->Arg(3000);

void ItemsDamageFormula(benchmark::State& state) {
    float budget = 10, share = 0.2f, score = 1;
    double power = 1000;
    for (auto _ : state) {
        benchmark::DoNotOptimize(budget);
        benchmark::DoNotOptimize(share);
        benchmark::DoNotOptimize(score);
        benchmark::DoNotOptimize(power);
        benchmark::DoNotOptimize(Round(Round(Round(power / budget * 10) * share) / score));
    }
}
BENCHMARK(ItemsDamageFormula);

void ItemsDamage(benchmark::State& state) {
    const Collector collector(0);
    const EntityDataProvider& gears = GetDataProvider()->Gears();
    double power = 1000;
    for (auto _ : state) {
        benchmark::DoNotOptimize(power);
        benchmark::DoNotOptimize(gears.GetDamage(ItemNames::GearViking, power));
    }
}
BENCHMARK(ItemsDamage);

}  // namespace
}  // namespace ombrik
